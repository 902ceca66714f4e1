// The records of comments and praises, and how rows show them.
import { Brel, type RequestResult, rowsOf, type ServerRecord, Vek, VekApiUI } from 'core';
import { flag, type Media, mediaGrid, number, request, text } from 'kit';

/** The content that comments and praises belong to: `type` is its kind, by the codes of `Brel.common`. */
export interface Target {
  type: string | number;
  ref_id: string;
}

/** The target for replies to a comment, and for praises of it. */
export const aboutComment = (comment: ServerRecord): Target => ({ type: '1', ref_id: text(comment, 'comment_id') });

/** Turns a call of `Brel.common` into a service for the kit. Where the call sends nothing, it has already told the user why. */
export const told =
  (call: (fields: ServerRecord) => Promise<RequestResult | undefined>) =>
  async (fields: ServerRecord): Promise<RequestResult> =>
    (await call(fields)) ?? { success: false, msg: '', data: undefined };

/** The options of `save` for a praise. It reports no failure: the user sees from the counts whether the praise has arrived. */
export const praising = (target: ServerRecord) => ({
  service: told(Brel.common.addPraise),
  params: target,
  failed: () => '',
  unsure: () => {},
  repeatable: true,
});

/** The options of `save` for a comment. */
export const commenting = (comment: ServerRecord) => ({ service: told(Brel.common.addComment), params: comment });

export interface Summary {
  comment_num: number;
  praise_num: number;
  comment_users: number;
  praise_users: number;
  read_users: number;
  /** "1" when the user has praised the target. */
  is_praised: string;
}

/** The numbers of readers, praises and comments. Undefined after a failure, which the user has seen. */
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

/** The fields of a comment's record that a newer summary changes. */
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

/** The fields of a comment's or praise's row that its record lacks. */
export const describeComment = (record: ServerRecord): ServerRecord => ({
  when: Vek.getFormatDateString(text(record, 'comment_date'), '0'),
  like: flag(record, 'state') ? 'icon-like-on active' : 'icon-like',
  praise_num: number(record, 'praise_num', 0),
  comment_num: number(record, 'comment_num', 0),
  media: mediaGrid(mediaOf(record)),
});
