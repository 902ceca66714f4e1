import { type ServerRecord, userInfo, VekApiUI } from 'core';
import { request } from 'kit';
import { editorWindow } from '../shared/editor';

/** The feedback service sends and expects texts in the old percent form of `escape`. */
// oxlint-disable-next-line typescript/no-deprecated -- nothing else writes this form
export const encode = (text: string): string => escape(text);
// oxlint-disable-next-line typescript/no-deprecated -- nothing else reads this form
export const decode = (text: string): string => unescape(text);

/** Replaces names that only administrators may see. */
export const hidden = '***';

/** Whether the user is an administrator who answers feedback; undefined when the request failed. */
export async function askIsAdmin(): Promise<boolean | undefined> {
  const { success, _data } = await request('mira-service-mobile/api/mobile/feedback/app/query/admin', { method_type: 'GET' });
  return success ? String(_data) === 'true' : undefined;
}

/** Opens the editor for a reply. `subject` names the feedback or comment that is answered. */
export function openReply(subject: ServerRecord, params: { admin?: boolean; feedback_username: string }): void {
  const { USERID, USERNAME } = userInfo!;
  const author = { comment_user_id: USERID, comment_user_name: USERNAME };
  VekApiUI.openWindow('base', editorWindow(), {
    title: '回复',
    content: 'html/green_channel/add',
    rightBtnText: '提交',
    common_ops: { ...author, source: 0, comment_type: 0, is_read: 0, ...subject },
    eventName: 'onAddAnswer',
    ...params,
  });
}
