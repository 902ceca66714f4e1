import { type ServerRecord, userInfo, VekApiUI } from 'core';
import { request } from 'kit';
import { editorWindow } from '../shared/editor';

/** The channel's texts travel percent-encoded by UTF-16 units. */
// oxlint-disable-next-line typescript/no-deprecated -- nothing else writes this form
export const encode = (text: string): string => escape(text);
// oxlint-disable-next-line typescript/no-deprecated -- nothing else reads this form
export const decode = (text: string): string => unescape(text);

/** Stands for a name that only administrators get to see. */
export const hidden = '***';

/** Whether the user answers feedback; undefined when nobody could say. */
export async function askIsAdmin(): Promise<boolean | undefined> {
  const { success, _data } = await request('mira-service-mobile/api/mobile/feedback/app/query/admin', { method_type: 'GET' });
  return success ? String(_data) === 'true' : undefined;
}

/** Opens the editor for an answer to what `subject` names. */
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
