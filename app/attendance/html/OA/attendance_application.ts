/*
 * Turns a missed clock, passed in as the JSON of its shift, into an application for an approver.
 * On opening, the shift fills the summary and the time, and then an earlier application may
 * replace time, reason and approver. The fields live in the form, and the ids read from the shift
 * at load go into both the lookup and the save, so both concern the same shift and clock. Sending
 * waits for the approver's roles, checks the form and only then saves.
 */
import { $, Dates, definePage, Vek, VekApiUI } from 'core';
import { dayOf, form, oneAtATime, recordOf, request, save, text } from 'kit';
import { createApproverRow } from '../../_applying';
import { signService } from '../../_services';
import { depotId, userId } from '../../_user';

const { params } = device.page;
const shift = Vek.getJson(params.shift);
const [lineId, shiftId, clockType] = ['planShiftDetailId', 'shiftId', 'clockType'].map((name) => text(shift, name));
/**
 * The type can come as a code or as a word. Whatever is neither of these two, an empty type
 * included, is treated as the clock at the end of the shift.
 */
const isStart = ['0', '上班'].includes(clockType);
const approver = createApproverRow('appointUserId');

/** The reason as it was typed, with its blanks. */
const reason = () => String(form.field('reason').val());
/** Takes "09:00" from "09:00:00", whether its day stands before it or not. */
const toMinutes = (time: string) => /\d{1,2}:\d\d/.exec(time)?.[0] ?? time;
const twoDigits = (length: number) => Array.from({ length }, (_, at) => String(at).padStart(2, '0'));

/** Whether something keeps the form from being sent. If so, the clerk is told. */
function isFaulty(): boolean {
  // The checks stop at the first fault, so one message shows at a time. The pattern is needed
  // because `toMinutes` hands back text without a time unchanged: "9:05" and "23:59" pass, "24:00"
  // doesn't.
  const time = form.value('time');
  if (!time) void VekApiUI.showToast('请选择补打时间');
  else if (!reason()) void VekApiUI.showToast('请填写补打原因', () => VekApiUI.focusInput(form.field('reason')), 1000);
  else if (approver.isMissing()) void VekApiUI.showToast('请选择审批人', 1000);
  else if (!/^([01]?\d|2[0-3]):[0-5]\d$/.test(time)) void VekApiUI.showToast('时间不在范围[00:00~23:59]内，请重新选择');
  else return false;
  return true;
}

/** Here a clerk applies to add a clock that she missed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    // This must come before `loadMyData`, which remembers the form as it stands. If the shift's
    // time were filled in later, it would look like an entry of the clerk, and the earlier
    // application would be dropped.
    page.setShiftInfo();
    void page.loadMyData();
    approver.load();
  },

  setShiftInfo(): void {
    const [alias, time] = [text(shift, 'shiftAlias'), text(shift, isStart ? 'shifTimeStart' : 'shifTimeEnd')];
    const date = Dates.getDate(text(shift, 'date'));
    const name = `${text(shift, 'shiftName')}${alias && `（${alias}）`}`;
    const day = date ? Dates.format(date, 'yyyy-MM-dd，EEE') : '';
    $('.summary')
      .removeClass('dn')
      .text(`补打班次：${name}${day}，${isStart ? '上班' : '下班'}${time && `时间${time}`}`);
    form.fill('time', toMinutes(time));
  },

  /** Fills the form from an application that the clerk has withdrawn, unless she has begun to fill it in meanwhile. */
  async loadMyData(): Promise<void> {
    // Taken before the request and compared after it, so a single field changed during the wait is
    // enough to leave the whole form alone.
    const untouched = JSON.stringify(form.values());
    const { success, data } = await request(`${signService}.QueryUserApplicationRecordService`, {
      planshiftDetailId: lineId,
      clockType,
      clerkId: userId,
      shiftId,
    });
    const earlier = success && recordOf(data);
    if (!text(earlier, 'time') || !text(earlier, 'reason') || JSON.stringify(form.values()) !== untouched) return;
    form.fill('time', toMinutes(text(earlier, 'time')));
    form.fill('reason', text(earlier, 'reason'));
    const id = text(earlier, 'appointUserId');
    // "0" stands for nobody, so it isn't handed to the approver row.
    if (id !== '0') approver.getPerson({ id, name: text(earlier, 'appointApproveName') });
  },

  async toChooseTime() {
    // The hour is padded to match the entries of the menu: "9:05" selects "09" and "05". An empty
    // time splits into one empty part, which gives "00" and no minute.
    const [hour, minute] = form.value('time').split(':');
    const chosen = await VekApiUI.showBottomChooseMenuPop({
      items: [
        { name: 'hour', items: twoDigits(24), value: hour.padStart(2, '0') },
        { name: 'minute', items: twoDigits(60), value: minute ?? '' },
      ],
    });
    if (chosen) form.fill('time', `${chosen.hour}:${chosen.minute}`);
  },

  toChoosePerson: approver.toChoosePerson,
  getPerson: approver.getPerson,

  addApplication: oneAtATime(async () => {
    // The wait comes before the check. From the check to the building of the parameters nothing
    // waits, so the values sent are the ones that were checked.
    const roleId = await approver.roleIds();
    if (isFaulty()) return;
    const appointUserId = form.value('appointUserId');
    // With the shift's day 2024-05-20 and "09:00" in the form, the time goes out as "2024-05-20
    // 09:00:00". The approver is left out when none is chosen, and a store given to the page goes
    // before the user's own.
    await save({
      service: `${signService}.SaveAttendanceApplicationService`,
      params: {
        planshiftdetailId: lineId,
        clockType,
        reason: reason(),
        time: `${dayOf(text(shift, 'date'))} ${form.value('time')}:00`,
        ...(appointUserId && { appointUserId }),
        roleId,
        depotId: params.depotId || depotId,
        shiftId,
      },
      confirm: '是否确定提交',
      failed: () => '提交申请失败',
      close: true,
    });
  }),
});
