// What became of a clerk's shifts on a day. Only the server judges whether a clock was late or early.
import { Dates, rowsOf, type ServerRecord, Vek } from 'core';
import { dayOf, text } from 'kit';

/** The states of a clock, a shift or a day. */
export const State = { done: '0', missing: '1', abnormal: '2', pending: '3' } as const;
export type State = (typeof State)[keyof typeof State];

/** A make-up application: "0" pending, "1" agreed, "2" refused, "-1" withdrawn. */
type AttendanceApplication = ServerRecord;

export interface ClockRecord extends ServerRecord {
  state: State;
  /** "1" if the clock was made up. */
  add?: '1';
  apllication?: AttendanceApplication;
}

export interface ShiftRecord extends ServerRecord {
  start: ClockRecord;
  end: ClockRecord;
  state: State;
  add?: '1';
}

/** What a page knows of a day before its schedule has loaded: the sign records `start` and `end` by shift id. */
interface SignedDay extends ServerRecord {
  date: string;
  _shifts_?: Record<string, ServerRecord>;
}

export interface AttendanceDay extends SignedDay {
  _shifts_: Record<string, ServerRecord>;
  /** The ids of the scheduled shifts, and the shifts themselves in the same order. */
  _keys_: string[];
  shifts: ShiftRecord[];
  /** The short names of the shifts, such as "早,晚". */
  shift: string;
  /** Empty for a day without shifts, and for a day in the future. */
  state: State | '';
  exception?: '1';
  add?: '1';
}

/** The `clockType` of an application. */
const clockTypes = { start: ['上班', '0'], end: ['下班', '1'] };
type Side = keyof typeof clockTypes;

const isMade = (clock: ServerRecord) => text(clock, 'time') !== '';
const isIn = (state: State) => (one: { state: State }) => one.state === state;

/** The time until which a clock can still be made. A shift whose end is earlier than its start runs into the next day. */
function deadline(shift: ServerRecord, side: Side, day: Date): Date {
  const on = (date: Date, field: string) => text(shift, field) && Dates.getDate(`${dayOf(date)} ${text(shift, field)}`);
  const [start, end] = [on(day, 'shifTimeStart'), on(day, 'shifTimeEnd')];
  const next = Dates.addDays(day, 1);
  if (side === 'start') return start || next;
  return (start && end && end < start ? on(next, 'shifTimeEnd') : end) || next;
}

function judgeClock(shift: ServerRecord, side: Side, day: Date): ClockRecord {
  const signed = Vek.getJson(shift[side]);
  const applications = rowsOf(Vek.getVal(shift, 'attendanceList', '1'));
  const apllication = applications.filter((one) => clockTypes[side].includes(text(one, 'clockType'))).at(-1);
  const clock = { ...signed, ...(apllication && { apllication }) };
  if (!isMade(signed)) return { ...clock, state: new Date() <= deadline(shift, side, day) ? State.pending : State.missing };
  const judged = text(signed, 'clockState', 'clock_state');
  return { ...clock, state: judged === '2' ? State.abnormal : State.done, ...(judged === '1' && { add: '1' }) };
}

function judgeShift(shift: ServerRecord, day: Date): ShiftRecord {
  const [start, end] = [judgeClock(shift, 'start', day), judgeClock(shift, 'end', day)];
  const state = [State.pending, State.missing, State.abnormal].find((one) => [start, end].some(isIn(one))) ?? State.done;
  return { ...shift, start, end, state, ...((start.add || end.add) && { add: '1' }) };
}

/** An abnormal clock is still a clock, so the day counts as done. The day's `exception` says that a clock was abnormal. */
function stateOfDay(clocks: ClockRecord[], day: Date): State | '' {
  if (!clocks.length) return '';
  if (clocks.every(isMade)) return State.done;
  if (dayOf(day) > dayOf(new Date())) return clocks.some(isIn(State.abnormal)) ? State.abnormal : '';
  return clocks.some(isIn(State.pending)) ? State.pending : State.missing;
}

/**
 * Judges each clock of a day's scheduled shifts, each shift, and the day. If a shift brings its sign records along, `onShift` may
 * first put `start` and `end` on the shift.
 */
export function doUserDateShiftInfo(
  given: SignedDay | string,
  schedule: unknown,
  onShift?: (shift: ServerRecord, index: number) => void,
  onJudged?: (shift: ShiftRecord) => void,
): AttendanceDay {
  const record: SignedDay = Vek.getJson(given);
  const day = Dates.getDate(record.date) ?? new Date();
  const _shifts_ = { ...record._shifts_ };
  const shifts = (Array.isArray(schedule) ? schedule : []).flatMap((planned: ServerRecord, index) => {
    const id = text(planned, 'shiftId');
    if (Vek.isNullOrEmpty(id)) return [];
    onShift?.(planned, index);
    const shift = judgeShift(Vek.extend({ ...planned }, _shifts_[id]), day);
    _shifts_[id] = shift;
    onJudged?.(shift);
    return shift;
  });

  const shift = shifts.length ? shifts.map((one) => text(one, 'shiftName').replace('班', '')).join() : text(record, 'shift');
  const clocks = shift ? shifts.flatMap(({ start, end }) => [start, end]) : [];
  const _keys_ = shifts.map((one) => text(one, 'shiftId'));
  const judged: AttendanceDay = Object.assign(record, {
    date: dayOf(day),
    _shifts_,
    _keys_,
    shifts,
    shift,
    state: stateOfDay(clocks, day),
  });
  if (clocks.some(({ add }) => add)) judged.add = '1';
  if (clocks.some(isIn(State.abnormal))) judged.exception = '1';
  return judged;
}
