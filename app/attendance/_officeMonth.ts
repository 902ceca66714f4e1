// One user's calendar at an office, as he sees it himself and as his colleagues do.
import { $, type ServerRecord, Vek } from 'core';
import { request, rowsOf, text } from 'kit';
import { type Calendar, createCalendar, type Dot } from './_calendar';
import { byDateTime, clockRow, clocksIn, officeMarks, visitRow } from './_officeRows';
import { officeService, rowsIn } from './_services';

type OfficeDayRow = ServerRecord;

/** The dots of the days, by the number of clocks. */
const dots: Record<string, Dot | undefined> = { 1: 'pending', 2: 'done' };

function setSignInfo(day: OfficeDayRow | undefined): void {
  const clocks = clocksIn(rowsIn(day, 'signList')).map((clock) =>
    clockRow({ ...clock, deviation: String(Vek.getFloatValue(clock.deviation, 1)) }, Boolean(clock.location)),
  );
  const visits = `最早到店: ${text(day, 'check_on_time')}  最后离店: ${text(day, 'check_out_time')}  共巡店${text(day, 'check_num')}家`;
  $('.clocks').html([...clocks, visitRow(day, visits)]);
}

/** Needs a `day-panel` in the page, which holds `clocks`. `onLoad` is called with each month that is asked for. */
export const createOfficeMonth = (user_id: string, onLoad?: (month: string) => void): Calendar =>
  createCalendar<OfficeDayRow>({
    endsToday: true,
    keepsDate: true,
    legend: { done: '打卡两次', pending: '打卡一次' },
    marksOf: (day) => ({ ...officeMarks(day), dot: dots[text(day, 'sign_num')] }),
    onDayItemClick: setSignInfo,

    async getSignDatas(query_date, kept) {
      onLoad?.(query_date);
      const { success, msg, data } = await request(`${officeService}.QueryPersonalOfficeSignedService`, { user_id, query_date });
      if (!success) return { failure: msg || '获取签到记录失败' };
      return { days: Array.isArray(data) ? byDateTime(rowsOf(data)) : kept };
    },
  });
