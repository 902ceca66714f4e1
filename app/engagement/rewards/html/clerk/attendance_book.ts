import { $, Dates, definePage, type RequestResult, showGoldAward, VekApi, VekApiUI } from 'core';
import {
  covered,
  createMonth,
  failureBlock,
  type Month,
  number,
  onNewDay,
  record,
  request,
  rowsOf,
  text,
  today,
  worded,
} from 'kit';

const userId = VekApi.getLoginUser().USERID;
const services = 'MiraBrelService.sign';

/** The days on which the user signed in, by month. */
const history = new Map<string, string[]>();
const getYearMonthDatas = (day: string) => Boolean(history.get(day.slice(0, 7))?.includes(day));

let month: Month;
let streak: ReturnType<typeof record>;

const setSigned = (isSigned: boolean) => $('.streak').attr('signed', isSigned ? '1' : '0');

/** Signs the user in for today, and shows the days of earlier sign-ins. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    month = createMonth($('.month'), {
      pickerEndsToday: true,
      // A month that can't be loaded isn't shown: without its marks it would look as if the user had never signed in.
      range: async (date) => ((await page.queryAttendanceHistory(date)) ? Dates.getCurMonthRange(date) : undefined),
      mark: (cell, day) => void cell.toggleClass('booked', getYearMonthDatas(day)),
    });
    streak = record({
      at: '.streak',
      row: 'streak',
      service: worded(`${services}.QueryUserContinueCheckInDayService`, '查询连续签到纪录失败'),
      query: { userId },
      fields: (found) => ({ days: number(found, 'check_in_day') }),
    });
    void page.setDays();
    void page.attendance();
    onNewDay(() => {
      setSigned(false);
      void page.attendance();
    });
  },

  /** Signs the user in. The first sign-in of a day earns gold. */
  async attendance() {
    const result = await covered(request(`${services}.UserSignInService`, { userId }));
    const isRepeated = !result.success && result.msg.includes('今日已签到');
    const hadTrouble = $('.trouble').children().length > 0;
    $('.trouble').empty();
    if (!result.success && !isRepeated) return page.showTrouble(result);
    setSigned(true);
    if (!isRepeated) await page.showSuccessModal(Number(result.data) || 0);
    // The user was signed in by an earlier try whose answer got lost. The marks on the page may have been read before it.
    else if (hadTrouble || !getYearMonthDatas(today())) page.showToday();
  },

  showTrouble: ({ msg }: RequestResult) =>
    void failureBlock('hint warning', { msg: msg || '签到失败' }, page.attendance).appendTo($('.trouble').empty()),

  async showSuccessModal(gold: number) {
    await showGoldAward(gold, 'html/clerk/attendance_success');
    page.showToday();
  },

  showToday() {
    void streak.reload();
    void page.setDays();
  },

  setDays: (date = new Date()) => month.show(date),

  async queryAttendanceHistory(date: Date): Promise<boolean> {
    const day = Dates.format(date, 'yyyy-MM-dd');
    const query = { userId, date: day };
    const result = await covered(request(`${services}.QueryVqWfUserDailyCheckInService`, query));
    if (result.success) {
      history.set(
        day.slice(0, 7),
        rowsOf(result.data).map((one) => text(one, 'check_in_date')),
      );
      if (getYearMonthDatas(today())) setSigned(true);
      $('.month > .load-more').remove();
      return true;
    }
    const msg = result.msg || '查询签到纪录失败';
    if (history.size) void VekApiUI.showToast(msg);
    else {
      $('.month > .load-more').remove();
      failureBlock('load-more', { msg }, () => page.setDays()).appendTo('.month');
    }
    return false;
  },

  toAttendanceRules: () =>
    VekApiUI.openWindow('base', 'attendance_rules', { title: '签到规则', content: 'html/clerk/attendance_rules' }),

  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
