import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** Opens an application for special attendance. Without `content` it is the applicant's page, otherwise the approver's. */
export function openSpecial(application: ServerRecord, content = 'html/depot/kq_sq_xq'): void {
  VekApiUI.openWindow('base', 'kq_sq_xq', { title: '申请详情', content, id: text(application, 'id') });
}

/** Opens a clerk's month. Her row is handed on, because it has her figures. */
export function openClerkMonth(clerk: ServerRecord, more: { date: string; depot_id?: string }): void {
  const user_id = text(clerk, 'user_id');
  if (!user_id) return;
  const page = { title: '打卡情况', content: 'html/OA/attendance_records' };
  VekApiUI.openWindow('base', 'attendance_records', { ...page, user_id, attend_user: clerk, ...more });
}
