import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** A special attendance application, as its applicant sees it unless `content` names the approver's page. */
export function openSpecial(application: ServerRecord, content = 'html/depot/kq_sq_xq'): void {
  VekApiUI.openWindow('base', 'kq_sq_xq', { title: '申请详情', content, id: text(application, 'id') });
}

/** A clerk's month. Her row goes along, for it has her figures. */
export function openClerkMonth(clerk: ServerRecord, more: { date: string; depot_id?: string }): void {
  const user_id = text(clerk, 'user_id');
  if (!user_id) return;
  const page = { title: '打卡情况', content: 'html/OA/attendance_records' };
  VekApiUI.openWindow('base', 'attendance_records', { ...page, user_id, attend_user: clerk, ...more });
}
