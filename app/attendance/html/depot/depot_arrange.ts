/*
 * Plans shifts for a store's people on a chosen day and locks or unlocks the whole month. Two
 * loads feed the page: the people list follows chosenDay, while computerIcon() fetches the month's
 * planned days and its state. Changes pass through savePlan(), reached by the switch or by the
 * choice of shifts, and both want the state to be open and the day not to be past. Since answers
 * can arrive after the user has moved on, the code compares the day it asked for with chosenDay
 * before it touches what is shown.
 */
import { $, Brel, Dates, definePage, onSlideIcoClick, type ServerRecord, VekApiUI } from 'core';
import {
  because,
  createMonth,
  dayOf,
  failureBlock,
  latest,
  type List,
  list,
  onDoubt,
  oneAtATime,
  request,
  rowsOf,
  save,
  text,
  today,
  worded,
} from 'kit';
import { markDay } from '../../_calendar';
import { dayHeading } from '../../_days';
import { resultOf, rowsIn } from '../../_services';
import { depotId, userName } from '../../_user';

const webService = 'com.kelo.web.service.indexAssignment';
const monthService = 'keloBrelService.service.indexAssignment';

/**
 * The state of a month. Its '0' has nothing to do with the '0' below, which is the state of one
 * person on one day.
 */
const [open, enabled] = ['0', '1'];
const [planned, notPlanned] = ['0', '-1'];

let chosenDay = today();
/** The state of the shown month; undefined until it has loaded. Until then nothing can be changed. */
let planState: string | undefined;
/** The days on which somebody is planned. */
const plannedDays = new Set<string>();
let people: List<ServerRecord>;
/**
 * Gives no result to a call that a later one has overtaken, so a slow answer for one month can't
 * overwrite the month shown now.
 */
const requestLatest = latest(request);

const month = createMonth($('.calendar'), {
  mark: (cell, day) => markDay(cell, { dot: plannedDays.has(day) ? 'done' : undefined }),
  onDay: (day) => page.onDayItemClick(day),
  // The order matters: onDayItemClick() sets chosenDay, and computerIcon() takes the month it asks
  // for from chosenDay.
  onMove(date) {
    page.onDayItemClick(dayOf(date));
    void page.computerIcon();
  },
});

const peopleQuery = `${webService}.QueryPlanshiftPepleService`;

const isOn = (person: ServerRecord) => text(person, 'state') === planned;

/**
 * Keeps the variable, the page's look and the button in step, so planState shouldn't be set
 * directly. The button names the opposite of the present state: an enabled month offers to disable
 * it.
 */
function setPlanState(state: string | undefined): void {
  planState = state;
  $(document.body).attr('plan', state ?? null);
  $('.foot-bar').toggleClass('dn', state === undefined);
  $('.foot-bar .btn')
    .text(state === enabled ? '停用本月排班' : '启用本月排班')
    .toggleClass('primary', state !== enabled);
}

/**
 * Days are text like 2024-05-09, whose alphabetical order is the order of time. Today itself can
 * still be changed. As this also shows a message, it belongs right before a change and not in
 * drawing code.
 */
function isPast(): boolean {
  if (chosenDay < today()) void VekApiUI.showToast('今天日期之前的排班不能修改');
  return chosenDay < today();
}

/** Saves a person's shifts for a day. The row changes only when the server has agreed. */
async function savePlan(
  person: ServerRecord,
  day_num: string,
  plan: { classes: string; shiftId: string; state: string },
  failed: string,
) {
  const params = { clerk_id: text(person, 'user_id'), day_num, depot_id: depotId, update_name: userName, ...plan };
  const service = `${webService}.AddOrDelplanshiftdetailService`;
  // After a tap on the switch, the list isn't read anew by itself.
  if (!(await save({ service, params, done: '执行成功', failed, repeatable: true }))) return people.refresh();
  // A person who is taken off loses the classes in the row, although the request carried them. The
  // next tap on the switch therefore asks for shifts.
  people.update(person, { classes: plan.state === planned ? plan.classes : '', state: plan.state });
  // If the user has chosen another day meanwhile, the list no longer tells who is planned on
  // day_num, so its dot is left alone.
  if (day_num !== chosenDay) return;
  // The dot belongs to the day, not to the person. With two people on, switching one off keeps it;
  // switching off the second removes it.
  plannedDays[people.records().some(isOn) ? 'add' : 'delete'](day_num);
  month.draw();
}

/** Here a manager plans who works which shifts, day by day. An enabled month is locked. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void month.show(new Date());
    $('.day-name').text(dayHeading(chosenDay));
    people = list({
      service: worded(peopleQuery, '获取店铺人员失败'),
      query: () => ({ year_num: chosenDay, depot_id: depotId }),
      fields: (person) => ({ isOn: isOn(person), switchLook: isOn(person) ? 'checked' : '', isFree: !text(person, 'classes') }),
    });
    void page.computerIcon();
    // A colleague may have enabled the month.
    onDoubt(page.computerIcon);
  },

  onDayItemClick(day: string): void {
    chosenDay = day;
    $('.day-name').text(dayHeading(day));
    people.reload();
  },

  /** Loads the month's dots and its state. The record of each planned person has that state. */
  async computerIcon(): Promise<void> {
    // Clearing the state first hides the button and blocks changes until the new month has
    // answered. Otherwise the state of the former month would still apply.
    setPlanState(undefined);
    plannedDays.clear();
    month.draw();
    $('.month-notice').empty();
    // The service wants the month alone: 2024-05-09 becomes 2024-05.
    const query = { nowdate: chosenDay.slice(0, 7), depot_id: depotId };
    const result = await requestLatest(`${monthService}.PlanshiftPeopleQueryService`, query);
    // A later call is under way and will fill in the dots and the state itself.
    if (!result) return;
    const { success, msg, data } = result;
    if (!success)
      return void $('.month-notice').append(failureBlock('load-more', { msg: msg || '获取本月排班失败' }, page.computerIcon));
    const days = rowsOf(data).filter((day) => rowsIn(day, 'pplist').length);
    for (const day of days) plannedDays.add(text(day, 'start'));
    month.draw();
    // One record is enough, here the first person of the last planned day. A month in which nobody
    // is planned counts as open.
    setPlanState(days.length ? text(rowsIn(days.at(-1), 'pplist')[0], 'state') : open);
  },

  async showClasses(person: ServerRecord): Promise<void> {
    if (!isPast() && planState === open) await page.chooseShifts(person);
  },

  /** Only one choice of shifts can be open, because two would both take the same answer. */
  chooseShifts: oneAtATime(async (person: ServerRecord): Promise<void> => {
    // Fixed here because chosenDay can change during the requests and while the choice is open.
    // The shifts are saved for the day on which the choice began.
    const day = chosenDay;
    // Another manager may have changed this person's shifts since the list was loaded. A choice that begins without his change
    // would undo it.
    const [defined, plan] = await Promise.all([
      resultOf(Brel.getDepotShifts),
      request(peopleQuery, { year_num: day, depot_id: depotId }),
    ]);
    // The person's row belonged to the day that was left, so the choice is dropped without a
    // message.
    if (day !== chosenDay) return;
    const failed = [defined, plan].find(({ success }) => !success);
    if (failed) return void VekApiUI.showToast(failed.msg || '获取班次失败');
    const now = rowsOf(plan.data).find((one) => text(one, 'user_id') === text(person, 'user_id'));
    // This has to come before names is read, since the ticks are taken from person.
    if (now) people.update(person, { classes: text(now, 'classes'), state: text(now, 'state') });
    const names = text(person, 'classes').split(',');
    const data = rowsOf(defined.data).map((shift) => ({
      ...shift,
      checked: names.includes(text(shift, 'shiftName')) ? 'checked' : '',
    }));
    if (!data.length) return void VekApiUI.showToast('当前店铺尚未分配班次');

    const params = { data, user_id: text(person, 'user_id'), user_name: text(person, 'user_name') };
    const answer = await VekApiUI.ask({ url: 'html/UI/classes-modal', name: 'classes-modal', eventName: 'onClasses', params });
    if (!answer) return;
    // An answer can hold entries without a shift id. If nothing else remains, the person is saved
    // as not planned.
    const shifts = rowsOf(answer).filter((shift) => text(shift, 'shiftId'));
    // Two parallel lists in the same order: shifts 1 and 2 give "早班,晚班" and "1,2".
    const [classes, shiftId] = ['shiftName', 'shiftId'].map((field) => shifts.map((shift) => text(shift, field)).join());
    await savePlan(person, day, { classes, shiftId, state: shifts.length ? planned : notPlanned }, '保存排班失败');
  }),

  async onVekOpsClick(person: ServerRecord): Promise<void> {
    if (planState !== open || isPast()) return;
    const classes = text(person, 'classes');
    // Someone who is off but still has classes can be switched on again with them. Without either
    // there is nothing to switch on, so the shifts are asked for first.
    if (isOn(person) || classes) {
      return savePlan(person, chosenDay, { classes, shiftId: '', state: isOn(person) ? notPlanned : planned }, '执行失败');
    }
    void VekApiUI.showToast('请先给当前人员排班');
    await page.showClasses(person);
  },

  async onSave(): Promise<void> {
    if (planState !== open && planState !== enabled) return void VekApiUI.showToast('未知状态');
    const [year_num, mon_num] = chosenDay.split('-');
    // The prefix keeps out days of other months, which would otherwise make a month with gaps look
    // whole. For a month of 30 days, 29 planned ones lead to the warning about unplanned days.
    const plannedInMonth = [...plannedDays].filter((day) => day.startsWith(`${year_num}-${mon_num}`));
    const isWhole = plannedInMonth.length === Dates.getCurMonthRange(Dates.getDate(chosenDay)!).days;
    const enabling = {
      state: enabled,
      confirm: isWhole ? '确定启用本月吗?' : '当月还有未排班的日期,确定启用吗?',
      done: '启用本月排班成功',
    };
    // state goes into the request and, after success, into setPlanState(); the rest are the texts
    // for save().
    const { state, ...texts } =
      planState === open ? enabling : { state: open, confirm: '确定停用本月排班？', done: '停用本月排班成功' };
    const params = { depot_id: depotId, year_num, mon_num, create_name: userName, state };
    const service = `${monthService}.PlanShiftStateUpdateService`;
    if (await save({ service, params, ...texts, failed: because('操作失败') })) setPlanState(state);
  },

  showAttendUsers: (_record: unknown, head: HTMLElement) => onSlideIcoClick(head),
});
