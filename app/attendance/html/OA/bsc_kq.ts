/*
 * Shows an office's days in a calendar, with the people of the chosen day below it. `loadOffice`
 * comes first, because the requests for a month need the id it puts into the shared `office`. The
 * calendar then gets its months from `getSignDatas`, which joins two answers into one record for
 * each day. The marks come from a day's summary, the list below from its people, and a person in
 * that list opens a page of his own.
 */
import { $, definePage, html, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, number, recordOf, request, rowsOf, text } from 'kit';
import { createCalendar, type Days, type LoadedMonth } from '../../_calendar';
import { byDateTime, clockRow, clocksIn, monthText, officeMarks, visitRow } from '../../_officeRows';
import { listsByDay, officeService, rowsIn } from '../../_services';
import { userId } from '../../_user';

type OfficeDaySummary = ServerRecord;
type OfficeUserDay = ServerRecord;

interface OfficeDay {
  summary?: OfficeDaySummary;
  people?: OfficeUserDay[];
}

/**
 * Changed in place, never replaced. The id is empty until `loadOffice` has succeeded.
 */
const office = { office_id: '', office_name: '' };

/**
 * The summaries are required: if they fail, no days are returned and the people aren't asked for.
 * If only the people fail, the days still come back, together with a message.
 */
async function getSignDatas(query_date: string, kept: Days<OfficeDay>): Promise<LoadedMonth<OfficeDay>> {
  const query = { office_id: office.office_id, query_date };
  const unsaid = '获取人员签到记录失败';
  const split = await request(`${officeService}.QueryOfficeSignedSplitService`, query);
  if (!split.success) return { failure: split.msg || unsaid };
  const detail = await request(`${officeService}.QueryOfficeSignedDetailService`, query);

  // Built anew instead of copied from `kept`. Only the people are taken over, and only when their
  // request failed, so an old summary can't outlive a new answer.
  const days: Days<OfficeDay> = {};
  if (detail.success) for (const [day, people] of listsByDay(detail.data)) days[day] = { people };
  else for (const [day, known] of Object.entries(kept)) days[day] = { people: known?.people };
  // The spread keeps the people put in above. A day found in both answers ends with both parts,
  // and a day found in one has just that part.
  for (const [day, summary] of Object.entries(byDateTime(rowsOf(split.data)))) days[day] = { ...days[day], summary };
  return { days, failure: detail.success ? undefined : detail.msg || unsaid };
}

/**
 * A clock with a time is passed on with state "0", except that "2" is kept. A clock without a time
 * keeps the state it came with.
 */
function getUserHtml(person: OfficeUserDay): ServerRecord {
  const of = (name: string) => text(person, name);
  // On this page every clock that has a time counts as made.
  const clocks = clocksIn(rowsIn(person, 'signRecordEntities')).map((clock) =>
    clockRow({ ...clock, state: clock.time && clock.state !== '2' ? '0' : clock.state }, Boolean(clock.time)),
  );
  const visits = `最早到店: ${of('check_on_time')} 最后离店: ${of('check_out_time')} 共巡店: ${of('check_num')}家${of('check_number')}次`;
  return { month: monthText(person, ' '), rows: html`${clocks}${visitRow(person, visits)}` };
}

const calendar = createCalendar<OfficeDay>({
  endsToday: true,
  keepsDate: true,
  legend: { done: '有人打卡' },
  getSignDatas,
  // The dot stands after the spread, so it replaces one from `officeMarks` even when it is
  // undefined. With `sign_num` 3 the day gets "done", with 0 no dot.
  marksOf: (day) => ({ ...officeMarks(day?.summary), dot: number(day?.summary, 'sign_num') > 0 ? 'done' : undefined }),

  // A day can lack its summary or its people, or have no record at all. The list is then drawn
  // from an empty array, so that the people of the day chosen before don't stay.
  onDayItemClick(day) {
    const of = (name: string) => number(day?.summary, name);
    const visits = `巡店${of('check_persons')}人,共巡${of('check_num')}家${of('check_number')}次`;
    $('.day-counts').text(`打卡${of('sign_persons')}人,共打${of('sign_num')}次,${visits}`);
    draw('.people', 'person', day?.people ?? [], getUserHtml);
  },
});

/** Shows who of the user's office clocked on which day, and who went to stores. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.loadOffice();
  },

  async loadOffice(): Promise<void> {
    const { success, unanswered, msg, data } = await request(`${officeService}.QueryOfficeInfoService`, { user_id: userId });
    // The failure block's retry calls this method again, so the old block has to go before a new
    // result is shown.
    $('.no-office').empty();
    if (!success) {
      // Only an answer of the server can say that the user has no office.
      const failure = { msg: unanswered ? msg : '当前登录人员没有绑定办事处' };
      $('.no-office').append(failureBlock('nodata failed', failure, page.loadOffice));
      return;
    }
    const found = recordOf(data);
    Object.assign(office, { office_id: text(found, 'office_id'), office_name: text(found, 'office_name') });
    $('.calendar').removeClass('dn');
    // This may only run once the office is known, since it makes the calendar load its first
    // month.
    await calendar.setDays(new Date());
  },

  openPerson(person: OfficeUserDay) {
    const [user_id, user_name, user_img] = ['user_id', 'user_name', 'user_img'].map((name) => text(person, name));
    // The person's page reads the user and the office from these parameters and doesn't look them
    // up again.
    const whose = { user_id, user_name, user_img, ...office, date: calendar.chosenDay() };
    VekApiUI.openWindow('base', 'userBscAttendce', { title: '打卡情况', content: 'html/OA/user_bsc_attendce', ...whose });
  },
});
