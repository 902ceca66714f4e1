import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';
import type { SpecialApplication } from './tables/special';
import { clockKinds, type Work } from './work';

/** The "HH:mm" of a time; empty when there is no time. */
export const hourOf = (time = ''): string => time.slice(11, 16);

/** The text that stands for the time until the end of a day or a visit has been clocked. */
export const notLeftYet = '离店可以签到';

/** Metres between the position that the call sends and a place; empty where either is unknown. */
export function distanceTo(ask: Ask, { lng, lat }: { lng: number | null; lat: number | null }): number | '' {
  if (lng === null || lat === null || !ask.text('loc_x')) return '';
  const rad = Math.PI / 180;
  const east = (ask.number('loc_x') - lng) * Math.cos(lat * rad);
  return Math.round(Math.hypot(east, ask.number('loc_y') - lat) * rad * 637_100_000) / 100;
}

export function shiftRow(db: Database, shiftId: string) {
  const { name = '', alias = '', begin = '', end = '' } = byId(db.shifts, shiftId) ?? {};
  const timeInterval = begin && `${begin}-${end}`;
  return { shiftId, shiftName: name, shiftAlias: alias, timeInterval, shifTimeStart: begin, shifTimeEnd: end };
}

export const scheduleRow = (db: Database, work: Work) => ({
  ...shiftRow(db, work.shiftId),
  planShiftDetailId: work.id,
  attendanceList: work.makeUps.map(({ id, userId, kind, state }) => ({
    id,
    userId,
    planshiftdetailId: work.id,
    clockType: String(clockKinds.indexOf(kind)),
    state,
  })),
});

export function specialRow(db: Database, { id, kindId, from, to, days, hours }: SpecialApplication) {
  const { name = '', shortName = '' } = byId(db.specialKinds, kindId) ?? {};
  return { id, specialShiftId: kindId, specialShiftName: name, shortName, startDate: from, endDate: to, days, hours };
}

/** A user's special attendance on a day. Only approved applications count. */
export const specialRowsOn = (db: Database, userId: string, date: string) =>
  db.specialApplications
    .filter((one) => one.userId === userId && one.state === '1' && one.from.slice(0, 10) <= date && date <= one.to.slice(0, 10))
    .map((one) => specialRow(db, one));

/** Every day of a month ("yyyy-MM"). */
export function daysOf(month: string): string[] {
  const length = new Date(Number(month.slice(0, 4)), Number(month.slice(5, 7)), 0).getDate();
  return Array.from({ length }, (_, at) => `${month}-${String(at + 1).padStart(2, '0')}`);
}
