// Schedules, clocks and make-up applications all follow from `story`, so that they agree whichever table is read first.
import type { User } from '../clerks/tables/people';
import type { Database } from '../server/database';
import { day, now, timeText } from '../server/days';
import { byId } from '../server/lookup';
import { random } from '../server/random';
import { isManager, managersOf, staffOf } from '../stores/staff';
import { lastDayOff, shiftOn } from './rota';
import type { Application, Clock, ClockKind, MakeUp, Schedule } from './tables/shiftWork';
import { clockKinds, dueTime } from './work';

/**
 * The last four are fates of a make-up application; of these, only "agreed" also leaves a clock.
 */
type Fate = 'in time' | 'off time' | 'missed' | 'pending' | 'agreed' | 'refused' | 'withdrawn';

/** What became of single clocks, by login, days from today and kind. The demo users see every case, and can still clock today. */
const told: Record<string, Fate> = {
  'clerk 0 上班': 'missed',
  'clerk 0 下班': 'missed',
  'clerk -1 上班': 'in time',
  'clerk -1 下班': 'missed',
  'clerk -2 上班': 'off time',
  'clerk -3 上班': 'pending',
  'clerk -4 下班': 'agreed',
  'clerk -5 上班': 'refused',
  'manager 0 上班': 'missed',
  'manager 0 下班': 'missed',
  'manager -1 上班': 'missed',
  'manager -3 下班': 'pending',
  'HZ0101 -1 上班': 'pending',
  'HZ0103 -2 下班': 'pending',
};

/**
 * Fates without an entry here have no application.
 */
const stateOf: Partial<Record<Fate, string>> = { pending: '0', agreed: '1', refused: '2', withdrawn: '-1' };
const reasons = ['接待顾客，忘记打卡', '商场信号不好，没有打上', '手机没电了', '到店后直接去仓库收货'];

/** Days from today to the first of a month, which lies `months` after the current one. */
function toFirstOf(months: number): number {
  const today = new Date();
  const first = new Date(today.getFullYear(), today.getMonth() + months, 1);
  // `setHours` moves `today` back to midnight, so whole days are compared. Rounding absorbs the
  // hour that a change to or from summer time adds or takes.
  return Math.round((first.getTime() - today.setHours(0, 0, 0, 0)) / 86_400_000);
}

/**
 * Yields the working days of all staff, from the first of last month to the tenth of next month.
 */
function* story(db: Database): Generator<{ line: Schedule; user: User; offset: number }> {
  const [first, end] = [toFirstOf(-1), toFirstOf(1) + 10];
  for (const user of db.stores.flatMap(({ id }) => staffOf(db, id))) {
    for (let offset = first; offset < end; offset++) {
      // Skips the weekly day off: with a latest one at -6, the offsets -13, -6, 1 and 8 drop out.
      if ((offset - lastDayOff(user.id)) % 7 === 0) continue;
      // Adding 200 keeps the last part at three positive digits: user 3001 at offset -5 gets
      // 53001195.
      const id = `5${user.id}${200 + offset}`;
      const line = {
        id,
        storeId: user.storeId,
        userId: user.id,
        date: day(offset),
        shiftId: shiftOn(offset, user.id, isManager(user)),
      };
      yield { line, user, offset };
    }
  }
}

/**
 * `told` wins over the draw. Otherwise lots above 12 are in time, 7 to 12 off time and 4 to 6
 * missed. Lots up to 3 become applications: pending in the last five days, and before that agreed,
 * except that lot 1 is refused on odd offsets and withdrawn on even ones.
 */
function fateOf(user: User, offset: number, kind: ClockKind): Fate {
  const key = `${user.code} ${offset} ${kind}`;
  const lot = random(key).between(1, 300);
  if (told[key]) return told[key];
  if (lot > 12 || offset === 0) return 'in time';
  if (lot > 6) return 'off time';
  if (lot > 3) return 'missed';
  if (offset > -6) return 'pending';
  return lot === 1 ? (offset % 2 ? 'refused' : 'withdrawn') : 'agreed';
}

/**
 * The common source of clocks and applications, so both see the same fate and id for the same
 * shift and kind. Days to come yield nothing, nor do clocks of today that are not due yet.
 */
function* clocksDue(db: Database) {
  const time = now();
  for (const { line, user, offset } of story(db)) {
    for (const kind of offset > 0 ? [] : clockKinds) {
      const due = dueTime(db, line, kind);
      const id = `${line.id}${clockKinds.indexOf(kind)}`;
      if (due < time) yield { id, line, user, offset, kind, due, fate: fateOf(user, offset, kind) };
    }
  }
}

/** A manager's application goes to head office, a clerk's to the store's managers. */
export function demoApplication(db: Database, user: User, state: string, appliedOn: number): Omit<Application, 'id' | 'reason'> {
  const approverId = isManager(user) ? db.users.find(({ code }) => code === 'office')!.id : '';
  // Pending and withdrawn applications name nobody who decided and no time, just as `settle`
  // leaves them.
  const isDecided = state === '1' || state === '2';
  // The minute runs from 10 to 54, so it has two digits: user 3001 applies at 22:41:08.
  return {
    userId: user.id,
    storeId: user.storeId,
    appliedAt: `${day(appliedOn)} 22:${10 + (Number(user.id) % 45)}:08`,
    approverId,
    state,
    decidedBy: isDecided ? approverId || (managersOf(db, user.storeId)[0]?.id ?? '') : '',
    decidedAt: isDecided ? `${day(appliedOn + 1)} 11:42:30` : '',
  };
}

export const demoSchedules = (db: Database): Schedule[] => [...story(db)].map(({ line }) => line);

export function demoClocks(db: Database): Clock[] {
  const time = now();
  return [...clocksDue(db)].flatMap(({ id, line, kind, due, fate }) => {
    // Missed, pending, refused and withdrawn have no state here and so give no clock.
    const state = ({ 'in time': '0', agreed: '1', 'off time': '2' } as Partial<Record<Fate, string>>)[fate];
    if (!state) return [];
    // In time means arriving before or leaving after the due time; off time turns both round.
    const isBefore = (kind === '上班') === (state === '0');
    // An agreed clock sits exactly on the due time, which is also the time in its application.
    const minutes = state === '1' ? 0 : random(id).between(2, 19) * (isBefore ? -1 : 1);
    const at = timeText(new Date(new Date(due).getTime() + minutes * 60_000));
    const place = state === '1' ? '' : byId(db.stores, line.storeId)!.address;
    // A clock can be due and yet lie ahead: due 18:00 and made 18:12, it is left out at 18:05.
    return at > time ? [] : { id, scheduleId: line.id, kind, at, state, place, remark: '' };
  });
}

export const demoMakeUps = (db: Database): MakeUp[] =>
  [...clocksDue(db)].flatMap(({ id, line, user, offset, kind, due, fate }) => {
    const state = stateOf[fate];
    if (!state) return [];
    const reason = random(id).pick(reasons);
    // The application is made on the evening of the shift's own day.
    return { id, scheduleId: line.id, kind, time: due, reason, ...demoApplication(db, user, state, offset) };
  });
