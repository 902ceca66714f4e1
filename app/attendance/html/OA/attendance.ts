import { $, Brel, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, draw, failureBlock, latest, noteDay, onNewDay, onPull, rowsOf, save, text, today } from 'kit';
import { createClerkMonth } from '../../_clerkMonth';
import { createClockTabs, isAtStore } from '../../_clocking';
import { firstDate } from '../../_days';
import { openSpecial } from '../../_openers';
import { appService, resultOf } from '../../_services';
import { depotId, userId } from '../../_user';
import { type ClockRow, openApplication, shiftTitle } from '../../_shiftRows';
import { State } from '../../_shiftStates';
import { createClockButtons } from '../../shared/clockButtons';
import { createClockCard } from '../../shared/clockCard';
import { getQuestions } from './_quiz';

const clockNames = ['上班', '下班'] as const;
type ClockName = (typeof clockNames)[number];

/** The distance from the store within which a clerk can clock. */
const radiusMetres = 500;
const who = { depot_id: depotId, user_id: userId };

const card = createClockCard({
  limit: radiusMetres,
  beyond: '为异常',
  service: `${appService}.VQQueryDepotInfoService`,
  params: who,
  failure: '获取店铺信息失败',
  address: ['店铺地址：', 'department_add'],
  decimals: 4,
  onNoPosition: () => VekApiUI.alert('请先设置店铺位置'),
});
const buttons = createClockButtons<ClockName>([...clockNames], (name) => page.onSign(name));
const calendar = createClerkMonth({ ...who, depotId, mayApply: true });

const timesOf = (shift: ServerRecord) => [text(shift, 'startClockTime'), text(shift, 'endClockTime')];
let chosenShift: ServerRecord | undefined;
/**
 * The day for which the clerk is making a clock. She may answer the question or the quiz only after midnight, when the chosen shift
 * belongs to another day.
 */
let clockDay = today();
const readShifts = latest(() => resultOf(Brel.getUserShifts));

/** Here a clerk clocks the start and the end of today's shifts, and looks back on her month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    createClockTabs('上下班打卡', page.refresh);
    // The page stays covered until the calendar has loaded. Otherwise the day would offer the clerk to apply once more.
    for (const name of ['onAttendanceApplication', 'onRefreshAttendanceApplication'])
      VekApiUI.addEventCallback(name, () => covered(page.refresh()));
    // This also runs after a clock whose answer got lost. It keeps the chosen shift, because the next tap must not count for
    // another one.
    onPull(() => covered(page.load(chosenShift)));
    onNewDay(() => {
      buttons.forget();
      $('.today-shifts').empty();
      void page.getTodayShifts();
    });
    void page.load();
  },

  /** Ends when today's shifts have come. */
  load(kept?: ServerRecord): Promise<void> {
    void card.doGetDepotInfo();
    const shifts = page.getTodayShifts(kept);
    void calendar.setDays(firstDate(), true);
    return shifts;
  },

  refresh: (): Promise<void> => calendar.refresh(),

  /** Chooses the first shift that lacks a clock, or the shift `kept` if that lacks one. */
  async getTodayShifts(kept?: ServerRecord): Promise<void> {
    if (!$('.today-shifts > .vek-op').length) $('.today-shifts').html('<div class="load-more loading">正在加载今日排班</div>');
    const result = await readShifts();
    if (!result) return;
    const { success, msg, data } = result;
    const [strip, shifts] = [$('.today-shifts'), success ? rowsOf(data) : []];
    const open = shifts.filter((shift) => timesOf(shift).includes(''));
    const due = open.find((shift) => text(shift, 'shiftId') === text(kept, 'shiftId')) ?? open[0] ?? shifts.at(-1);
    if (due) {
      const cells = draw(strip, 'today-shift', shifts, (shift) => ({ name: shiftTitle(shift) })).children();
      return page.chooseShift(due, cells[shifts.indexOf(due)]);
    }
    buttons.forget();
    if (success) strip.html('<div class="nodata" tap="getTodayShifts">今日暂无排班，请排班后再打卡</div>');
    else strip.empty().append(failureBlock('nodata failed', { msg: msg || '获取今日排班失败' }, () => page.getTodayShifts(kept)));
  },

  chooseShift(shift: ServerRecord, cell: HTMLElement): void {
    chosenShift = shift;
    $(cell).addClass('checked').siblings().removeClass('checked');
    buttons.show(timesOf(shift));
  },

  async onSign(clock_type: ClockName): Promise<void> {
    const distance = await card.findDistance(() => VekApiUI.showToast('请设置店铺位置'));
    if (distance === undefined || !isAtStore(distance, radiusMetres)) return;
    clockDay = today();
    if (!(await VekApiUI.confirmPop({ title: `${clock_type}提示`, showHead: true, msg: '确定签到?' }))) return;
    if (clockDay !== today()) return page.showMissed();
    const quiz = await covered(getQuestions(clock_type));
    if (!quiz.success) return void VekApiUI.showToast(quiz.msg);
    const questions = rowsOf(quiz.data);
    if (!questions.length) return page.addSign(clock_type);
    VekApiUI.openWindow('base', 'examination', { title: '答题', content: 'html/OA/examination3', questions, clock_type });
  },

  /** The quiz calls this when it is passed. Because the quiz closes at once, this page tells the outcome. */
  onQuestionSign: (clock_type: ClockName): void => void page.addSign(clock_type),

  async addSign(clock_type: ClockName): Promise<void> {
    if (clockDay !== today()) return page.showMissed();
    const shiftId = text(chosenShift, 'shiftId');
    const position = await covered(card.doGetLocation());
    if (!position) return;
    const locate = position.address || $('.position-figures').text();
    const saved = await save({
      service: `${appService}.VQAddSignedService`,
      params: { type: '签到', ...who, clock_type, shiftId, locate },
      failed: '签到失败',
      repeatable: true,
    });
    if (!saved) return;
    buttons.spend(clock_type, typeof saved.data === 'string' ? saved.data : '');
    await covered(page.load());
  },

  /** Shows the day that has passed in the calendar, where the clerk can apply for the clock that she hasn't made. */
  showMissed(): void {
    // A night shift may still be running, so this doesn't tell her to apply.
    void VekApiUI.showToast('已过零点，刚才没有打上卡');
    // Otherwise the calendar would move on to the new day a moment later.
    noteDay();
    $('.vektab').last().trigger('click');
    void calendar.setDays(Dates.getDate(clockDay)!, true);
  },

  onClockClick(row: ClockRow) {
    if (row.clock.apllication) return openApplication(row, { eventName: 'onRefreshAttendanceApplication' });
    if (row.clock.state !== State.missing) return;
    VekApiUI.openWindow('base', {
      title: '补打申请',
      content: 'html/OA/attendance_application',
      shift: { ...row.shift, clockType: row.clockType, date: row.date },
      eventName: 'onAttendanceApplication',
    });
  },

  onKqItemClick: (special: ServerRecord) => openSpecial(special),

  onRightBtnClick() {
    VekApiUI.openWindow('base', 'attendance_records', { title: '签到记录', content: 'html/OA/attendance_records' });
  },
});
