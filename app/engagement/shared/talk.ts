// What people say about a piece of content, as records and as fields of a row.
import { Brel, type RequestResult, rowsOf, type ServerRecord, Vek, VekApiUI } from 'core';
import { flag, type Media, mediaGrid, number, request, text } from 'kit';

/** What is talked about: `type` is its kind, as `Brel.common` tells them. */
export interface Target {
  type: string | number;
  ref_id: string;
}

/** A comment, or a praise of a comment, is about the comment. */
export const aboutComment = (comment: ServerRecord): Target => ({ type: '1', ref_id: text(comment, 'comment_id') });

/** One of the calls of `Brel.common` as a service of the kit. What they refuse to send they have told themselves. */
export const told =
  (call: (fields: ServerRecord) => Promise<RequestResult | undefined>) =>
  async (fields: ServerRecord): Promise<RequestResult> =>
    (await call(fields)) ?? { success: false, msg: '', data: undefined };

/** What `save` needs for a praise. Of one that failed only the counts tell. */
export const praising = (target: ServerRecord) => ({
  service: told(Brel.common.addPraise),
  params: target,
  failed: () => '',
  unsure: () => {},
  repeatable: true,
});

/** The same for a comment. */
export const commenting = (comment: ServerRecord) => ({ service: told(Brel.common.addComment), params: comment });

export interface Summary {
  comment_num: number;
  praise_num: number;
  comment_users: number;
  praise_users: number;
  read_users: number;
  /** "1": by the user. */
  is_praised: string;
}

/** How many people read, praised and said something. Undefined after a failure, which was shown. */
export async function getSummary(target: Target): Promise<Summary | undefined> {
  const { success, msg, data } = await request(told(Brel.common.getSummary), target);
  if (!success) return void VekApiUI.showToast(msg || '查询数据失败');
  const count = (name: string) => number(data, name, 0);
  return {
    comment_num: count('comment_num'),
    praise_num: count('praise_num'),
    comment_users: count('comment_users'),
    praise_users: count('praise_users'),
    read_users: count('read_users'),
    is_praised: text(data, 'is_praised'),
  };
}

/** What a comment's record takes from its newest summary. */
export const changesOf = ({ comment_num, praise_num, comment_users, praise_users, is_praised }: Summary): ServerRecord => ({
  comment_num,
  praise_num,
  comment_users,
  praise_users,
  state: is_praised,
});

const mediaOf = (record: ServerRecord): Media[] =>
  rowsOf(Vek.getVal(record, 'attachList', '1')).map((file) => ({
    path: text(file, 'url'),
    isVideo: text(file, 'media_type') === '1',
  }));

/** What the row of a comment or praise shows besides its record. */
export const describeComment = (record: ServerRecord): ServerRecord => ({
  when: Vek.getFormatDateString(text(record, 'comment_date'), '0'),
  like: flag(record, 'state') ? 'icon-like-on active' : 'icon-like',
  praise_num: number(record, 'praise_num', 0),
  comment_num: number(record, 'comment_num', 0),
  media: mediaGrid(mediaOf(record)),
});
