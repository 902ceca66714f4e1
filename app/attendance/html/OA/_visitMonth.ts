// An inspector's calendar of visits to one store.
import { $, Dates, type ServerRecord } from 'core';
import { dayOf, draw, request, rowsOf, text, today } from 'kit';
import { type Calendar, createCalendar, type Days, type Dot } from '../../_calendar';
import { visitService } from '../../_services';

interface VisitDay {
  start?: Date;
  end?: Date;
  depot_name: string;
}

/** Several visits on one day count as one, with the times of the later one. */
function visitDays(visits: ServerRecord[]): Days<VisitDay> {
  const days: Days<VisitDay> = {};
  for (const visit of visits) {
    const [start, end] = ['in_date', 'out_date'].map((name) => Dates.getDate(text(visit, name)));
    // A visit without a start is filed under the day of its end, and one with neither time is left
    // out. A visit that runs past midnight counts for the day on which it started.
    const date = start ?? end;
    if (!date) continue;
    const known = days[dayOf(date)];
    // The later record in the list wins, but a time that it lacks stays from the earlier one: a
    // record with only a start at 09:00, then one with only an end at 17:30, gives 09:00 to 17:30.
    days[dayOf(date)] = { start: start ?? known?.start, end: end ?? known?.end, depot_name: text(visit, 'depot_name') };
  }
  return days;
}

/**
 * Both times make a day done, even today. Otherwise a past day is missing, also when it had no
 * visit at all, and today stays pending until the second time is there. Days are compared as
 * strings, so both must have the same sortable form.
 */
function dotOf(visit: VisitDay | undefined, day: string): Dot | undefined {
  if (visit?.start && visit.end) return 'done';
  if (day < today()) return 'missing';
  return day === today() ? 'pending' : undefined;
}

function setSignInfo(visit: VisitDay | undefined, day: string): void {
  $('.store-name').text(visit?.depot_name ?? '');
  const clocks = Object.entries({ 到店: visit?.start, 离店: visit?.end }).map(([name, date]) => ({
    name,
    time: date && Dates.format(date, 'HH:mm'),
    isMissed: !date && day < today(),
  }));
  draw('.clocks', 'clock', clocks);
}

export const createVisitMonth = (whose: { user_id: string; depot_id: string }): Calendar =>
  createCalendar<VisitDay>({
    endsToday: true,
    legend: { done: '已打卡', missing: '未打全', pending: '待打卡' },
    keeps: (days) => Object.keys(days).length > 0,
    marksOf: (visit, day) => ({ dot: dotOf(visit, day) }),
    onDayItemClick: setSignInfo,

    async getSignDatas(queryDate) {
      const { success, msg, data } = await request(`${visitService}.VQQueryUserSignedService`, { ...whose, queryDate });
      return success ? { days: visitDays(rowsOf(data)) } : { failure: msg || '获取签到记录失败' };
    },
  });
