// What colleagues say about a post, and who praised it. Photo shows and the stores' daily reports have it in common.
import { html, type Markup, rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { oneOrMany, save, text } from 'kit';

/** The toast after a failure, as `save` takes it. */
export type Failed = Parameters<typeof save>[0]['failed'];

/** Who says it, and about what: the post's id, of whatever kind it is. */
const about = (photoshow_id: string) => {
  const { USERID: user_id, DEPARTID: department_id } = VekApi.getLoginUser();
  return { user_id, department_id, photoshow_id };
};

/** What a post's record takes from the answer to a praise or a comment. */
type Talk = Partial<Record<'PRAISE_QTY' | 'COMMENT_QTY' | 'PRAISES' | 'COMMENTS', unknown>>;

async function send(service: string, params: object, failed: Failed): Promise<Talk | undefined> {
  const result = await save({ service, params, failed });
  if (!result) return undefined;
  const answered = oneOrMany(result.data)[0] ?? {};
  const names = ['PRAISE_QTY', 'COMMENT_QTY', 'PRAISES', 'COMMENTS'];
  return Object.fromEntries(names.flatMap((name) => (name in answered ? [[name, answered[name]]] : [])));
}

/** Answers what people say now; undefined after a failure, which was shown. */
export const addPraise = (id: string, failed: Failed = '赞失败') =>
  send('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddPraise', about(id), failed);

/** As `addPraise`. An empty text sends nothing. */
export async function addComment(id: string, content: string, failed: Failed = '发表评论失败') {
  if (!content) return undefined;
  const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_AddComment';
  return send(service, { ...about(id), comment_content: content, type: '0' }, failed);
}

export const praisesOf = (post: ServerRecord): ServerRecord[] => rowsOf(Vek.getVal(post, 'PRAISES', '1'));
export const commentsOf = (post: ServerRecord): ServerRecord[] => rowsOf(Vek.getVal(post, 'COMMENTS', '1'));

/** Whether the user is among those who praised. */
export function isUserPraised(praises: ServerRecord[]): boolean {
  const { USERID } = VekApi.getLoginUser();
  return praises.some((praise) => text(praise, 'USER_ID', 'userId') === String(USERID));
}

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
