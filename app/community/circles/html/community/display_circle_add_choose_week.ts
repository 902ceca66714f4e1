import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, draw, number, rowsOf, text } from 'kit';
import { loaderOf } from '../../_loading';

const { DEPARTID: depot_id = '', USERID: user_id } = VekApi.getLoginUser();

/** Any day in the year that is shown. */
let shown = new Date(new Date().getFullYear(), 0, 1);
const isThisYear = () => shown.getFullYear() >= new Date().getFullYear();

const loadWeeks = loaderOf(
  '.weeks',
  'keloBrelService.service.comment.DisPlayWeekQueryService',
  '获取数据失败',
  (data, { time }) => page.showWeeks(rowsOf(data), Dates.getDate(time)!),
);

const written = (day: string) => Dates.format(Dates.getDate(day)!, 'M.dd');

/** The weeks of a year. Only weeks with a display scheme can be chosen. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.showYear(shown);
    void page.loadYear(shown);
  },

  loadYear: (date: Date) => loadWeeks({ user_id, depot_id, time: dayOf(date) }),

  showYear(date: Date) {
    shown = date;
    $('.calendar-head > b').text(date.getFullYear());
    $('[tap="nexMonth"]').toggleClass('disabled', isThisYear());
  },

  showWeeks(states: ServerRecord[], date: Date) {
    page.showYear(date);
    // The server counts weeks from the year's first Monday.
    const types = new Map(states.map((one) => [number(one, 'week'), text(one, 'type')]));
    draw('.weeks', 'week', Dates.getYearWeeks(date, true, true), ({ start, end }, index) => {
      const type = types.get(index + 1) ?? '';
      return {
        STATE: ['0', '1'].includes(type) ? type : '-1',
        WEEK_NUM: `第${index + 1}周`,
        WEEK_RANGE: `${written(start)}-${written(end)}`,
      };
    });
    // Users mostly want one of the latest weeks.
    $('.week[state="0"]').last()[0]?.scrollIntoView({ block: 'center' });
  },

  preMonth: () => page.loadYear(Dates.addYears(shown, -1)),

  nexMonth() {
    if (!isThisYear()) void page.loadYear(Dates.addYears(shown, 1));
  },

  async chooseYear() {
    const choice = await VekApiUI.showDateChoose({ type: 'year_mon', date: dayOf(shown) });
    const date = Dates.getDate(choice?.date);
    if (date) void page.loadYear(new Date(date.getFullYear(), date.getMonth(), 1));
  },

  onChooseWeek(week: Dates.DayRange, cell: HTMLElement) {
    if (cell.getAttribute('state') !== '0') return;
    VekApiUI.answer(week.start);
    device.windows.close();
  },
});
