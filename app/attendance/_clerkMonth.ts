// One clerk's calendar, as she sees it herself and as her manager does.
import { $, type ServerRecord } from 'core';
import { dayOf, failureBlock, latest, request, rowsOf, text } from 'kit';
import { type Calendar, createCalendar, type LoadedMonth } from './_calendar';
import { appService, listsByDay, signService, visitService } from './_services';
import { dots, drawShifts, drawSpecials, legend, type SpecialAttendanceRecord } from './_shiftRows';
import { type AttendanceDay, doUserDateShiftInfo } from './_shiftStates';

interface ClerkMonthOptions {
  user_id: string;
  /** `depot_id` is the store of the schedule, `depotId` that of the special attendance. */
  depot_id: string;
  depotId: string;
  /**
   * Left out, it counts as false in `drawShifts`, so a missed clock's row offers no application.
   */
  mayApply?: boolean;
  onMove?: (month: string) => void;
}

const sides: Record<string, string> = { 上班: 'start', 下班: 'end' };

/** The sign records of a day, by their shift and by its `start` or `end`. */
function signsOn(day: string, signs: ServerRecord[]): Record<string, ServerRecord> {
  const shifts: Record<string, ServerRecord> = {};
  for (const sign of signs) {
    const [id, side] = [text(sign, 'shiftId'), sides[text(sign, 'clock_type')]];
    // Skips a record without a shift id, with another `clock_type` than the two in `sides`, or of
    // another day. The spread keeps the shift's other side; a later record for the same side
    // replaces the earlier one.
    if (id && side && dayOf(text(sign, 'date')) === day) shifts[id] = { ...shifts[id], [side]: sign };
  }
  return shifts;
}

/** Needs a `day-panel` in the page, which holds `shifts` and `specials`. */
export function createClerkMonth({ user_id, depot_id, depotId, mayApply, onMove }: ClerkMonthOptions): Calendar {
  /** The special attendance, by month and within a month by day. */
  const specials = new Map<string, Record<string, SpecialAttendanceRecord[]>>();
  // The first seven characters are the month's key, so "2024-05-20" looks under "2024-05". A month
  // that hasn't loaded gives an empty list.
  const specialsOn = (day: string) => specials.get(day.slice(0, 7))?.[day] ?? [];
  const requestLatest = latest(request);

  // The second half of loading a month: lays the sign records over the schedule. A "上班" record of
  // shift 7 becomes `{ 7: { start: sign } }`, which `doUserDateShiftInfo` merges into the planned
  // shift 7 before judging it.
  async function getUserArrange(queryDate: string, signs: ServerRecord[]): Promise<LoadedMonth<AttendanceDay>> {
    const { success, msg, data } = await request(`${visitService}.VQQueryUserPlanshiftDetailService`, {
      depot_id,
      user_id,
      queryDate,
    });
    if (!success) return { failure: msg || '获取排班信息失败' };
    const days = listsByDay(data).map(([date, shifts]) => doUserDateShiftInfo({ date, _shifts_: signsOn(date, signs) }, shifts));
    return { days: Object.fromEntries(days.map((day) => [day.date, day])) };
  }

  async function loadPerson(queryDate: string): Promise<void> {
    const service = `${signService}.QueryUserSpecialAttendanceRecordService`;
    const result = await requestLatest(service, { depotId, userId: user_id, queryDate });
    if (!result) return;
    // Takes away the block of an earlier failure, so that retries don't pile up.
    $('.day-panel > .load-more').remove();
    if (!result.success) {
      $('.day-panel').append(failureBlock('load-more', { msg: '获取考勤申请失败' }, () => loadPerson(queryDate)));
      return;
    }
    specials.set(queryDate, Object.fromEntries(listsByDay(result.data)));
    // The month was drawn before this answer came, so badges and panel are drawn again. `doSetDay`
    // doesn't call `onDrawn`; going through `setDays` here would load without end.
    calendar.doSetDay();
  }

  const calendar = createCalendar<AttendanceDay>({
    legend,
    onMove,
    onDrawn: loadPerson,
    // A loaded month is shown again from memory when reached by the arrows, but asked for anew
    // when picked. The special attendance is loaded in both cases.
    keeps: (_days, isPicked) => !isPicked,

    async getSignDatas(queryDate) {
      const { success, msg, data } = await request(`${appService}.VQQueryUserSignedService`, { user_id, queryDate });
      // The schedule is asked for only once the sign records are there. If either request fails,
      // no days are returned, and the calendar keeps what it had of that month.
      return success ? getUserArrange(queryDate, rowsOf(data)) : { failure: msg || '获取打卡记录失败' };
    },

    marksOf(record, day) {
      const [special, ...more] = specialsOn(day);
      return {
        dot: dots[record?.state ?? ''],
        note: record?.shift,
        isAbnormal: record?.exception === '1',
        isMadeUp: record?.add === '1',
        badge: more.length ? '...' : text(special, 'shortName'),
      };
    },

    onDayItemClick(record, day) {
      if (record?.shifts.length) drawShifts($('.shifts'), record, mayApply);
      else $('.shifts').html('<div class="nodata">暂无排班信息</div>');
      drawSpecials($('.specials'), specialsOn(day));
    },
  });
  return calendar;
}
