/*
 * Collects an application for special attendance, checks it and sends it. A tap on a row leads to
 * the input that fits its field, and the form keeps the values by field name. doSave() checks them
 * and hands them to doCommit(), which asks for confirmation, saves, empties the form and opens the
 * user's applications.
 */
import { $, definePage, VekApiUI } from 'core';
import { covered, form, nextYear, oneAtATime, request, rowsOf, save, text } from 'kit';
import { createApproverRow } from '../../_applying';
import { specialService } from '../../_services';
import { depotId } from '../../_user';

const approver = createApproverRow('appoint_user_id');

/**
 * Returns the first fault in the order of this list, or undefined. The dates are compared as text,
 * which works because they are written from year to minute; both are known to be present when that
 * message is reached.
 */
function firstFault(): string | undefined {
  const { special_shift_id, begin_date, end_date, days, hours, reason } = form.values();
  const checks: [isFaulty: boolean, message: string][] = [
    [!special_shift_id, '请选择申请类型'],
    [!begin_date, '请选择开始时间'],
    [!end_date, '请选择结束时间'],
    [end_date < begin_date, '结束时间必须大于开始时间'],
    [!days, '请填写天数'],
    [!hours, '请填写小时数'],
    [!reason, '请填写申请原因'],
    [approver.isMissing(), '请选择审批人'],
  ];
  return checks.find(([isFaulty]) => isFaulty)?.[1];
}

const chooseKind = oneAtATime(async () => {
  const { success, msg, data } = await covered(request(`${specialService}.QueryVqSpecialShiftsService`));
  if (!success) return VekApiUI.showToast(msg || '获取申请类型失败');
  const kinds = rowsOf(data).map((kind) => ({
    id: text(kind, 'specialShiftId'),
    name: text(kind, 'specialShiftName', 'specialShiftId'),
  }));
  return kinds.length
    ? form.choose('special_shift_id', '申请类型', kinds, ['id', 'name'])
    : VekApiUI.showToast('请先到后台配置考勤申请类型');
});

/** Asks for a time. The row itself remembers its last choice, even when the form is emptied. */
async function chooseTime(row: JQuery, name: string): Promise<void> {
  const choice = await row.showDateChoose({ type: 'datetime', endyear: nextYear() });
  // Closing the chooser without a choice leaves the field as it was.
  if (choice) form.fill(name, choice.date);
}

/** Here the people of a store apply for leave, overtime or the like. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    approver.load();
  },

  onVipRowClick(_record: unknown, element: HTMLElement) {
    // The row's input gives the field its name, so the input names in the page must match those
    // tested here. Whatever isn't a kind, an approver or a date is typed in, and apart from the
    // reason it is a number.
    const row = $(element);
    const name = row.find('input').attr('name')!;
    if (name === 'special_shift_id') return chooseKind();
    if (name === 'appoint_user_id') return approver.toChoosePerson();
    if (row.is('.date')) return chooseTime(row, name);
    const textHolder = row.find('output').attr('placeholder');
    return form.enter(name, { textHolder, ...(name === 'reason' ? { rows: 3 } : { inputType: 'number' }) });
  },

  getPerson: approver.getPerson,

  doSave: oneAtATime(async (): Promise<void> => {
    // Awaited before the check, so that nothing can change between checking the values and reading
    // them for the request.
    const role_id = await approver.roleIds();
    const fault = firstFault();
    if (fault) void VekApiUI.showToast(fault);
    else await page.doCommit({ ...form.values(), depot_id: depotId, role_id });
  }),

  async doCommit(params: Record<string, string>): Promise<void> {
    const service = `${specialService}.SaveSpecialAttAppService`;
    // When the user declines or the saving fails, the form keeps its values for another try.
    if (!(await save({ service, params, confirm: '您确定要提交吗?', failed: '提交失败' }))) return;
    await VekApiUI.showToast('提交成功', 1000);
    form.fillFrom({});
    page.onRightBtnClick();
  },

  onRightBtnClick(): void {
    VekApiUI.openWindow('base', 'kq_sq_ls', { title: '申请记录', content: 'html/depot/kq_sq_ls' });
  },
});
