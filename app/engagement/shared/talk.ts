// What people say about a piece of content, as records and as fields of a row.
import { Brel, Dates, type RequestResult, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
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

/** What `save` needs for a praise. */
export const praising = (target: ServerRecord) => ({
  service: told(Brel.common.addPraise),
  params: target,
  lookUp: {
    service: told(Brel.common.getSummary),
    params: { type: target.type, ref_id: target.ref_id },
    found: ({ data }: RequestResult) => flag(data, 'is_praised'),
  },
});

/** Milliseconds. */
const aMoment = 5 * 60 * 1000;

/** Names of the files: some lists tell their whole address. */
const namesOf = (files: unknown): string =>
  rowsOf(files)
    .map((file) => text(file, 'url', 'attachUrl').split('/').at(-1))
    .join();

/**
 * Finds among a reply's rows what the user wrote a moment ago, word for word: if an answer was lost, it is what she has
 * just sent. `names` are the fields of its author, its words and its time. Where photos can do without words, also that of
 * its `files`, for they alone tell one from the next. `earlier` counts those that are known to be there from before.
 */
export const justWritten =
  (
    words: string,
    [by, said, at, kept]: [by: string, words: string, at: string, files?: string],
    files?: unknown,
    earlier = () => 0,
  ) =>
  ({ data }: RequestResult): ServerRecord | undefined =>
    rowsOf(data).filter((row) => {
      const isOwn = text(row, by) === String(VekApi.getLoginUser().USERID);
      const isSame = text(row, said) === words && (!kept || namesOf(Vek.getVal(row, kept, '1')) === namesOf(files));
      return isOwn && isSame && Math.abs(Date.now() - Number(Dates.getDate(text(row, at)))) < aMoment;
    })[earlier()];

/** The comments that this page has sent: below one answer the same thanks may go to several people. */
const sent = new Set<{ words: string; at: number }>();

/** What `save` needs for a comment. */
export function commenting(comment: ServerRecord) {
  const { type, ref_id, content, attach } = comment;
  const own = { words: JSON.stringify([type, ref_id, content, attach]), at: Date.now() };
  const isEarlier = (one: typeof own) => one !== own && one.words === own.words && Date.now() - one.at < aMoment;
  const find = justWritten(
    String(content),
    ['comment_user_id', 'content', 'comment_date', 'attachList'],
    attach,
    () => [...sent].filter(isEarlier).length,
  );
  return {
    async service(fields: ServerRecord) {
      const result = await told(Brel.common.addComment)(fields);
      if (result.success) sent.add(own);
      return result;
    },
    params: comment,
    lookUp: {
      service: told(Brel.common.getComments),
      params: { type, ref_id, pageIndex: 1, pageSize: 15 },
      found(result: RequestResult) {
        const found = find(result);
        if (found) sent.add(own);
        return found;
      },
    },
  };
}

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
