/*
 * Records an inspector's arrival and departure for one report and shows her clocked days in a
 * calendar. The calendar reads a month's days, and a tapped day lists its visits under `.records`.
 * `defineStoreVisit` joins this to the clock itself: it gets the times from `report`, the request
 * to save, and a way to read the report again. `report` starts as the opener's copy and is
 * replaced after a reading.
 */
import { Dates, html, listIn, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, request, rowsOf, text, today } from 'kit';
import { createCalendar, defineStoreVisit } from '../../../../attendance/shared/storeVisit';
import { hourOf } from '../../../shared/hours';
import { loadVisit } from '../../_visit';

const { depot_id, report_id, eventName } = device.page.params;
let { report } = device.page.params;
const { USERID: user_id } = VekApi.getLoginUser();
const services = 'MiraBrelService.checkDepot';
const visits = { user_id, department_id: depot_id };
const unread = '查询打卡记录失败';

const timeOf = (record: ServerRecord, name: string): string => hourOf(text(record, name));

const calendar = createCalendar<true>({
  endsToday: true,
  keepsDate: true,
  legend: { done: '已打卡', missing: '未打卡', pending: '待打卡' },
  // A month without a visit may have one by now, so it is asked for again.
  keeps: (days) => Object.keys(days).length > 0,
  // On the 10th, an unclocked 9th is marked as missing, the 10th as pending, and the 11th gets no
  // dot. Days are compared as text.
  marksOf: (isSigned, day) => ({
    dot: isSigned ? 'done' : day < today() ? 'missing' : day === today() ? 'pending' : undefined,
  }),

  async getSignDatas(month) {
    const { start: beg_date, end: end_date } = Dates.getCurMonthRange(Dates.getDate(`${month}-01`)!);
    const { success, data } = await request(`${services}.QuerySignDateRecordService`, { ...visits, beg_date, end_date });
    if (!success) return { failure: unread };
    // Entries without a day are dropped. A month without entries gives an empty object, which
    // `keeps` refuses to hold.
    return { days: Object.fromEntries((listIn(data) ?? []).flatMap((day) => (dayOf(day) ? [[dayOf(day), true]] : []))) };
  },

  onDayItemClick: (_, date) => listRecords(date),
});

const clockOf = (visit: ServerRecord, name: string) => {
  const time = timeOf(visit, name);
  return time ? html`<span>已打卡</span><b class="figure">${time}</b>` : html`<span class="text-3">未打卡</span>`;
};

function listRecords(date: string): void {
  list({
    async service(asked) {
      const result = await request(`${services}.QuerySignInOrOutRecordService`, asked);
      return result.success ? result : { ...result, msg: unread };
    },
    at: '.records',
    query: { ...visits, date },
    // A visit with neither time is left out, so a day with nothing else shows the words for an
    // empty list.
    rows: ({ data }) => rowsOf(data).filter((visit) => timeOf(visit, 'in_date') || timeOf(visit, 'out_date')),
    fields: (visit) => ({ arrival: clockOf(visit, 'in_date'), leave: clockOf(visit, 'out_date') }),
    empty: '暂无打卡记录',
  });
}

/** Here an inspector clocks her arrival at the store that she inspects, and her departure. */
export const page = defineStoreVisit({
  calendar,
  // A function, because `readReport` may have put another object into `report` since the page
  // opened.
  timesOf: () => [timeOf(report, 'in_date'), timeOf(report, 'out_date')],
  saving: (name) => ({
    service: `${services}.SignInOrOutService`,
    params: { report_id, type: name === '到店' ? '0' : '1' },
  }),
  async readReport() {
    const { content } = await loadVisit();
    // Once this report is handed in, the server answers the next one, which must not take its place.
    if (text(content?.report, 'report_id') === String(report_id)) ({ report } = content!);
  },
  // `openClock` passes the event that makes the plan's page load the visit anew. An opener that
  // names no event is told nothing.
  onClocked: () => eventName && VekApiUI.sendEvent(eventName, {}),
  goesWithoutAddress: true,
});
