/*
 * Defines the tables for office clocks and store visits and fills them with demo data. workingDays
 * walks through each person's days and picks the stores visited; officeClocks and storeVisits each
 * run it anew and turn the days into lines. Each person and day has its own key for `random`, so
 * no draw depends on how many days came before. Within a day the order of draws matters, because
 * the stores are picked first and the times follow from the same `chance`.
 */
import { visibleStores } from '../../server/ask';
import { type Database, tables } from '../../server/database';
import { day, now } from '../../server/days';
import { byId } from '../../server/lookup';
import { random } from '../../server/random';
import type { ClockKind } from './shiftWork';

export interface OfficeClock {
  userId: string;
  officeId: string;
  kind: ClockKind;
  /** yyyy-MM-dd HH:mm:ss */
  at: string;
  place: string;
  /** Metres from the office. */
  deviation: number;
  reason: string;
}

/** An inspector's day at a store. Each time stays empty until the inspector clocks in or out. */
export interface StoreVisit {
  userId: string;
  storeId: string;
  /**
   * Kept apart from the times because either of them may be empty, while searches by day or month
   * need a date.
   */
  date: string;
  arrivedAt: string;
  leftAt: string;
}

/**
 * Adds the tables to the shared Database type, so that other modules can use them as
 * db.officeClocks and so on. The data comes from the call of tables() below.
 */
declare module '../../server/database' {
  interface Database {
    officeMembers: { userId: string; officeId: string }[];
    /** The reasons offered to a user who clocks away from the office. */
    officeClockReasons: string[];
    officeClocks: OfficeClock[];
    storeVisits: StoreVisit[];
  }
}

/**
 * User codes with the id of their office. Each code has to exist among the demo users, since the
 * lookups below assert it with `!` and then read the user's fields.
 */
const members = { supervisor: '31', office: '31', ZB02: '31', ZB03: '31', DD02: '32' };

/** The working days of the offices' people, with the stores that they visited. The demo users haven't clocked today yet. */
function* workingDays(db: Database) {
  for (const [code, officeId] of Object.entries(members)) {
    const user = db.users.find((one) => one.code === code)!;
    const office = byId(db.offices, officeId)!;
    // Keeps stores that have coordinates and lie in the office's city. This relies on the office's
    // address beginning with the name of the city.
    const near = visibleStores(db, user).filter(({ city, lng }) => lng !== null && office.address.startsWith(city));
    for (let offset = -60; offset <= (['supervisor', 'office'].includes(code) ? -1 : 0); offset++) {
      const date = day(offset);
      // Skips Sundays. The added time makes the text count as local time; a bare date would be
      // read as UTC and could fall on the day before in some time zones.
      if (new Date(`${date} 12:00`).getDay() === 0) continue;
      const chance = random(`${code} ${offset}`);
      // Draws once for each near store: about 30% are visited by a user of type '1' and 8% by
      // others. The list is complete before the day is yielded, so later draws for times can't
      // change it.
      const stores = near.filter(() => chance.chance(user.type === '1' ? 0.3 : 0.08));
      // Only the hour is padded, so the minutes passed in must have two digits. All callers below
      // start at 10 or more.
      const at = (hour: number, from: number, to: number) =>
        `${date} ${String(hour).padStart(2, '0')}:${chance.between(from, to)}:24`;
      yield { userId: user.id, office, date, stores, chance, at };
    }
  }
}

tables({
  officeMembers: (db) =>
    Object.entries(members).map(([code, officeId]) => ({ userId: db.users.find((user) => user.code === code)!.id, officeId })),

  officeClockReasons: () => ['外出巡店', '拜访商场', '外出开会', '出差在外', '定位不准'],

  officeClocks: (db) =>
    [...workingDays(db)]
      .flatMap(({ userId, office, stores, chance, at }): OfficeClock[] => {
        // A function and not a constant, so clocking in and out get separate distances. 60 to 700
        // divided by 10 gives 6 to 70 metres, which is within the 100 metres that the office
        // services accept.
        const here = () => ({
          userId,
          officeId: office.id,
          place: office.address,
          deviation: chance.between(60, 700) / 10,
          reason: '',
        });
        // With two or more stores on a day, the person clocks out at the last one. With fewer,
        // `away` is undefined and spreading it adds nothing.
        const last = stores.length > 1 ? stores.at(-1) : undefined;
        // 1,100 to 6,800 metres, far enough for the office services to mark the clock as abnormal,
        // and therefore given with a reason.
        const away = last && {
          place: last.city + last.district + last.address,
          deviation: chance.between(11000, 68000) / 10,
          reason: '外出巡店',
        };
        const start: OfficeClock = { ...here(), kind: '上班', at: at(8, 35, 58) };
        // On about 8% of the days the clock out is missing. `away` is spread last so that it
        // replaces the office's place, distance and reason. The filter after this drops clocks
        // whose time is still to come today.
        return chance.chance(0.08) ? [start] : [start, { ...here(), kind: '下班', at: at(18, 10, 45), ...away }];
      })
      .filter(({ at }) => at < now()),

  // Visits start three hours apart: the first arrives soon after 10:10 and leaves after 11:20, the
  // second arrives after 13:10. About one in ten has no departure. Today is left out, so nobody
  // begins the day with a visit already recorded.
  storeVisits: (db) =>
    [...workingDays(db)]
      .filter(({ date }) => date < day())
      .flatMap(({ userId, date, stores, chance, at }) =>
        stores.map(({ id }, turn) => ({
          userId,
          storeId: id,
          date,
          arrivedAt: at(10 + 3 * turn, 10, 40),
          leftAt: chance.chance(0.1) ? '' : at(11 + 3 * turn, 20, 55),
        })),
      ),
});
