// What colleagues say about a post, and who praised it. All circles have it in common.
import { html, type Markup, rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { number, oneOrMany, save, text } from 'kit';

/** The toast after a failure, as `save` takes it. */
export type Failed = Parameters<typeof save>[0]['failed'];

/** Posts spell their lists in different ways. */
const listIn = (post: ServerRecord, ...names: string[]): ServerRecord[] =>
  names.map((name) => rowsOf(Vek.getVal(post, name, '1'))).find(({ length }) => length) ?? [];
export const praisesOf = (post: ServerRecord): ServerRecord[] => listIn(post, 'PRAISES', 'praiseList');
export const commentsOf = (post: ServerRecord): ServerRecord[] => listIn(post, 'COMMENTS', 'commentList', 'commlist');

/** The server may count more than it lists. */
const countIn = (post: ServerRecord, name: string, rows: unknown[]) => (text(post, name) ? number(post, name, 0) : rows.length);
export const praiseCount = (post: ServerRecord): number => countIn(post, 'PRAISE_QTY', praisesOf(post));
export const commentCount = (post: ServerRecord): number => countIn(post, 'COMMENT_QTY', commentsOf(post));

/** Whether the user is among those who praised. */
export function isUserPraised(praises: ServerRecord[]): boolean {
  const { USERID } = VekApi.getLoginUser();
  return praises.some((praise) => text(praise, 'USER_ID', 'userId') === String(USERID));
}

/** What a post's record takes from the answer to a praise or a comment. */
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

/** Answers what people say now of the post, of whatever kind it is; undefined after a failure, which was shown. */
export const addPraise = (postId: string, failed: Failed = '赞失败') => send('Mobile_Output_AddPraise', postId, failed);

/** As `addPraise`. An empty text sends nothing. */
export const addComment = async (postId: string, words: string, failed: Failed = '发表评论失败') =>
  words ? send('Mobile_Output_AddComment', postId, failed, words) : undefined;

/** "林静怡、沈佳慧", and of more than five "…等7人". */
export function praiseLine(praises: ServerRecord[]): string {
  const names = praises.flatMap((praise) => text(praise, 'USER_NAME') || []);
  const some = names.slice(0, 5).join('、');
  return names.length > 5 ? `${some}等${names.length}人` : some;
}

/** "沈佳慧: 好看", or "沈佳慧 回复 林静怡 谢谢". */
export function commentLine(comment: ServerRecord): Markup {
  const [name, answered] = [text(comment, 'USER_NAME'), text(comment, 'REUSER_NAME')];
  const who = text(comment, 'TYPE') === '2' ? html`<b>${name}</b> 回复 <b>${answered}</b> ` : html`<b>${name}</b>:`;
  return html`<div class="post-comment">${who}${text(comment, 'COMMENT_CONTENT')}</div>`;
}
