import { $, type ServerRecord, VekApiUI } from 'core';
import { save, text } from 'kit';
import { me, showPerson, tellList } from '../_person';

/** The clerk whose row in the list has opened this page. */
export const clerk: ServerRecord | undefined = device.page.params.clerk;
export const clerk_id = text(clerk, 'CLERK_ID');

export function showClerk(): void {
  VekApiUI.initLayout();
  showPerson(clerk);
  $('textarea').on('input', ({ currentTarget }) => void $(currentTarget).autoHeight());
}

/** The typed remark. */
export const remark = (): string => String($('[name="remark"]').val());

/** The parameters that a leave and a return have in common. */
export const leaveFields = (user_leave_date: string) => ({
  department_id: me().DEPARTID,
  clerk_id,
  remark: remark(),
  user_name: me().USERNAME,
  user_leave_date,
});

/** Sends a change of the clerk. After a success the list is updated and the window closes. */
export async function operate(which: '0' | '2', change: Parameters<typeof save>[0]): Promise<boolean> {
  const isDone = Boolean(clerk_id && (await save({ ...change, close: true })));
  if (isDone) tellList(which);
  return isDone;
}
