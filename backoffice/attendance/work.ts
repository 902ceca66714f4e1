import type { Database } from '../server/database';
import { now, timeText } from '../server/days';
import { byId, groupBy } from '../server/lookup';
import type { Clock, ClockKind, MakeUp, Schedule } from './tables/shiftWork';

export const clockKinds: ClockKind[] = ['上班', '下班'];

/** Calls name the kind of a clock by its word or by its number. */
export const readKind = (given: string): ClockKind => (given === '上班' || given === '0' ? '上班' : '下班');

/** A scheduled shift with its clocks and its make-up applications. */
export interface Work extends Schedule {
  clocks: Clock[];
  /** Withdrawn applications are left out: the clerk may apply for their clocks again. */
  makeUps: MakeUp[];
}

/** The scheduled shifts of a day or a month ("yyyy-MM"), of one store or one person. */
export function workOf(db: Database, period: string, of: { storeId?: string; userId?: string }): Work[] {
  const found = new Map<string, Work>();
  for (const line of db.schedules) {
    const isMeant = line.storeId === (of.storeId ?? line.storeId) && line.userId === (of.userId ?? line.userId);
    if (isMeant && line.date.startsWith(period)) found.set(line.id, { ...line, clocks: [], makeUps: [] });
  }
  for (const clock of db.clocks) found.get(clock.scheduleId)?.clocks.push(clock);
  for (const makeUp of db.makeUps) if (makeUp.state !== '-1') found.get(makeUp.scheduleId)?.makeUps.push(makeUp);
  return [...found.values()];
}

/** When the clerk has to make a clock; empty for a shift without hours. */
export function dueTime(db: Database, line: Schedule, kind: ClockKind): string {
  const { begin = '', end = '' } = byId(db.shifts, line.shiftId) ?? {};
  const time = kind === '上班' ? begin : end;
  if (!time) return '';
  const due = new Date(`${line.date}T${time}`);
  // A night shift ends on the next day.
  if (time < begin) due.setDate(due.getDate() + 1);
  return timeText(due);
}

/** A clock's full time, from the day of its shift and an hour: an early hour of a night shift belongs to the next morning. */
export function timeOfClock(db: Database, line: Schedule, kind: ClockKind, hour: string): string {
  const { begin = '', end = '' } = byId(db.shifts, line.shiftId) ?? {};
  const time = new Date(`${line.date}T${hour}`);
  if (end < begin && hour < (kind === '上班' ? end : begin)) time.setDate(time.getDate() + 1);
  return timeText(time);
}

/** True when the clerk started after the due minute, or left before it. */
export function isOffTime(db: Database, line: Schedule, kind: ClockKind, at: string): boolean {
  const [made, due] = [at.slice(0, 16), dueTime(db, line, kind).slice(0, 16)];
  return Boolean(due) && (kind === '上班' ? made > due : made < due);
}

export const clockOf = (work: Work, kind: ClockKind): Clock | undefined => work.clocks.find((clock) => clock.kind === kind);

export const countClocks = (works: Work[], state: string): number =>
  works.flatMap(({ clocks }) => clocks).filter((clock) => clock.state === state).length;

/** The attendance figures of a clerk's month, or of a whole store's. */
export function countsRow(db: Database, works: Work[]) {
  const time = now();
  const isMissed = (work: Work, kind: ClockKind) => !clockOf(work, kind) && (dueTime(db, work, kind) || `${work.date} 24`) < time;
  return {
    clockDayNum: new Set(works.map(({ userId, date }) => userId + date)).size,
    clockShiftNum: works.length,
    absenceNum: works.flatMap((work) => clockKinds.filter((kind) => isMissed(work, kind))).length,
    attendanceNum: countClocks(works, '1'),
    unNormalNum: countClocks(works, '2'),
  };
}

export const byDay = <T extends { date: string }>(rows: T[]) =>
  [...groupBy(rows, ({ date }) => date)].sort(([one], [other]) => one.localeCompare(other));
