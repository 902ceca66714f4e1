// The comments and praises of posts, for all circles.
import { html, type Markup, rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { number, oneOrMany, save, text } from 'kit';

/** The type of the message after a failure, as `save` takes it. */
export type Failed = Parameters<typeof save>[0]['failed'];

/** Finds a list in a post's record: its field has different names in different services. */
const listIn = (post: ServerRecord, ...names: string[]): ServerRecord[] =>
  names.map((name) => rowsOf(Vek.getVal(post, name, '1'))).find(({ length }) => length) ?? [];
export const praisesOf = (post: ServerRecord): ServerRecord[] => listIn(post, 'PRAISES', 'praiseList');
export const commentsOf = (post: ServerRecord): ServerRecord[] => listIn(post, 'COMMENTS', 'commentList', 'commlist');

/** The server's count if there is one, because the record may not list all entries. */
const countIn = (post: ServerRecord, name: string, rows: unknown[]) => (text(post, name) ? number(post, name, 0) : rows.length);
export const praiseCount = (post: ServerRecord): number => countIn(post, 'PRAISE_QTY', praisesOf(post));
export const commentCount = (post: ServerRecord): number => countIn(post, 'COMMENT_QTY', commentsOf(post));

/** Whether the user is among the colleagues who have praised a post. */
export function isUserPraised(praises: ServerRecord[]): boolean {
  const { USERID } = VekApi.getLoginUser();
  return praises.some((praise) => text(praise, 'USER_ID', 'userId') === String(USERID));
}

/** The fields that the server answers after a praise or comment. They replace those in the post's record. */
type Talk = Partial<Record<'PRAISE_QTY' | 'COMMENT_QTY' | 'PRAISES' | 'COMMENTS', unknown>>;

async function send(name: string, postId: string, failed: Failed, words?: string): Promise<Talk | undefined> {
  const { USERID: user_id, DEPARTID: department_id } = VekApi.getLoginUser();
  const result = await save({
    service: `Vek.Mobile.API.dll/Vek.Mobile.API/${name}`,
    params: { user_id, department_id, photoshow_id: postId, ...(words && { comment_content: words, type: '0' }) },
    failed,
  });
  if (!result) return undefined;
  const answered = oneOrMany(result.data)[0] ?? {};
  const names = ['PRAISE_QTY', 'COMMENT_QTY', 'PRAISES', 'COMMENTS'];
  return Object.fromEntries(names.flatMap((one) => (one in answered ? [[one, answered[one]]] : [])));
}

/** Praises a post. Answers its present praises and comments; undefined after a failure, which the user has seen. */
export const addPraise = (postId: string, failed: Failed = '赞失败') => send('Mobile_Output_AddPraise', postId, failed);

/** Comments on a post, and answers like `addPraise`. An empty text isn't sent. */
export const addComment = async (postId: string, words: string, failed: Failed = '发表评论失败') =>
  words ? send('Mobile_Output_AddComment', postId, failed, words) : undefined;

/** The names of those who have praised a post, such as "林静怡、沈佳慧". After five names it ends with "等7人". */
export function praiseLine(praises: ServerRecord[]): string {
  const names = praises.flatMap((praise) => text(praise, 'USER_NAME') || []);
  const some = names.slice(0, 5).join('、');
  return names.length > 5 ? `${some}等${names.length}人` : some;
}

/** A comment in one line: "沈佳慧: 好看", or "沈佳慧 回复 林静怡 谢谢". */
export function commentLine(comment: ServerRecord): Markup {
  const [name, answered] = [text(comment, 'USER_NAME'), text(comment, 'REUSER_NAME')];
  const who = text(comment, 'TYPE') === '2' ? html`<b>${name}</b> 回复 <b>${answered}</b> ` : html`<b>${name}</b>:`;
  return html`<div class="post-comment">${who}${text(comment, 'COMMENT_CONTENT')}</div>`;
}
