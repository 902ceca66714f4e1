// What can be done for the members of a care task. A contact, or a record of one, marks the member as done in the task.
import { $, changePage, definePage, type Markup, type ServerRecord, userInfo, VekApiUI } from 'core';
import { text } from 'kit';
import { doGetVipOpBtns } from '../../members/shared/actionButtons';
import { doVipOpClick } from '../../members/shared/actions';
import { isOff, markInTask } from '../../members/shared/care';
import { taskLine } from './_facts';
import { memberList } from './_memberList';

const { params } = device.page;
const states: Record<string, string> = { 0: '待确认', 1: '已确认', 2: '已维护' };

export const isOfUsersStore = (member: ServerRecord): boolean =>
  text(member, 'department_id') === String(userInfo?.DEPARTID ?? '');

export const stateLine = (member: ServerRecord) =>
  taskLine(member, states[text(member, 'wh_state')] ?? text(member, 'state_text'));

/**
 * Keeps `recordCare` from marking the member in the task. This page marks each member itself, however many are contacted from it.
 */
export const inTask = (member: ServerRecord): ServerRecord => ({ ...member, updateState: '0' });

/** Called after a contact. A member who is marked already, or can't be marked any more, stays as she is. */
export async function markDone(member: ServerRecord): Promise<void> {
  const vip_id = text(member, 'vip_id');
  const { task_id, task_canwh } = params;
  if (text(member, 'wh_state') !== '2' && vip_id && task_id && !isOff(task_canwh)) {
    await markInTask({ task_id, clerk_id: userInfo?.USERID, state: '2', vip_id });
    VekApiUI.sendEvent(`onVipWh_${vip_id}`);
  }
  memberList.refresh();
}

export function onClerkChanged(): void {
  if (params.task_id) VekApiUI.sendEvent(`onTaskVipStateChange_${params.task_id}`);
  memberList.refresh();
}

changePage<typeof memberList>({
  onVipOpClick(name, member) {
    const looksAfter = ['phone', 'sms', 'wechat', 'add_wh_record'].includes(name);
    const done = name === 'exclerk' ? onClerkChanged : looksAfter ? () => markDone(member) : null;
    void doVipOpClick(name, inTask(member), done);
  },
});

export const operations = definePage({
  /** Undefined when there is nothing that the user can do for the member. */
  async getVipOpBtns(member: ServerRecord): Promise<Markup | JQuery | undefined> {
    const isStrange = !text(member, 'vip_extend_id') && !isOfUsersStore(member);
    const isAllowed = (name: string) => !isStrange && (name !== 'exclerk' || text(member, 'wh_state') !== '2');
    const buttons = await doGetVipOpBtns('', null, isAllowed);
    return String(buttons) ? buttons : undefined;
  },

  /** Shows the buttons below a row, or hides them. Only one row at a time has them. */
  async toggleOptions(member: ServerRecord, button: HTMLElement) {
    const row = $(button).closest('.row');
    const isOpen = row.next().is('.options');
    $('.list .options').remove();
    const buttons = !isOpen && (await operations.getVipOpBtns(member));
    if (!buttons) return;
    // After a second tap there may be buttons already.
    $('.list .options').remove();
    const panel = $('<div class="options">').data('record', member).append(buttons).insertAfter(row);
    panel[0]!.scrollIntoView({ block: 'nearest' });
  },
});
