// A store's days: the server's figures for each day, and the store's people with the states of their shifts.
import { type ServerRecord, Vek } from 'core';
import { dayOf, number, request, rowsOf, text, today } from 'kit';
import type { Days, LoadedMonth, Marks } from '../../_calendar';
import { listsByDay, rowsIn, signService } from '../../_services';
import { depotId } from '../../_user';
import { dots } from '../../_shiftRows';
import { type AttendanceDay, doUserDateShiftInfo, State } from '../../_shiftStates';

export interface StoreDay {
  summary?: ServerRecord;
  people?: AttendanceDay[];
}

/** The two clocks of a shift, by their `clock_typeArs`. */
const sides: Record<string, [side: string, name: string] | undefined> = { 0: ['start', '上班'], 1: ['end', '下班'] };

/** In this reply a shift brings its sign records along. */
function takeSigns(shift: ServerRecord): void {
  for (const sign of rowsIn(shift, 'signList')) {
    const [side, clock_type] = sides[text(sign, 'clock_typeArs')] ?? [];
    if (side) shift[side] = { ...sign, clock_type, time: text(sign, 'clockTime') };
  }
}

/**
 * Loads the figures of the days, and their people. Each of the two is of use without the other. A day that the answers leave out
 * stays as it was known.
 */
export async function getDepotMonthAttend(queryDate: string, kept: Days<StoreDay>): Promise<LoadedMonth<StoreDay>> {
  const days = { ...kept };
  const summaries = await request(`${signService}.VQQueryDepotSignedService`, { depotId, queryDate });
  for (const summary of rowsOf(summaries.data)) {
    const day = dayOf(text(summary, 'datetime'));
    if (day) days[day] = { ...days[day], summary };
  }
  const details = await request(`${signService}.VQQueryDepotSignedDetailService`, { depotId, queryDate });
  for (const [date, rows] of listsByDay(details.data)) {
    const people = rows.map((person) => doUserDateShiftInfo({ ...person, date }, rowsIn(person, 'planshifts'), takeSigns));
    days[date] = { ...days[date], people };
  }
  const failed = [summaries, details].filter(({ success }) => !success);
  return { days: failed.length < 2 ? days : undefined, failure: failed[0] && (failed[0].msg || '获取店铺考勤失败') };
}

function stateOf({ summary, people = [] }: StoreDay, day: string): State | '' {
  if (people.some(({ state }) => state === State.missing)) return State.missing;
  if (!Vek.isNumber(text(summary, 'shortNum'))) return number(summary, 'unnomalState') > 0 ? State.abnormal : '';
  if (number(summary, 'shortNum') <= 0) return State.done;
  return day === today() ? State.pending : State.missing;
}

export const marksOf = (record: StoreDay = {}, day: string): Marks => ({
  dot: day > today() ? undefined : dots[stateOf(record, day)],
  note: number(record.summary, 'clerkPlanCount') > 0 ? '班' : '',
  isAbnormal: number(record.summary, 'unnomalState') > 0 || record.people?.some(({ exception }) => exception),
  isMadeUp: number(record.summary, 'attendanceState') > 0,
});
