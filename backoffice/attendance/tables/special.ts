/*
 * Seeds the demo kinds of special attendance and the applications for them. The applications read
 * db.users and db.specialKinds, and their dates are counted from lastDayOff. The clerk gets the
 * fixed list, while the other applicants get two drawn ones.
 */
import { tables } from '../../server/database';
import { day } from '../../server/days';
import { random } from '../../server/random';
import { demoApplication } from '../demoWork';
import { lastDayOff } from '../rota';
import { isManager } from '../../stores/staff';
import type { Application } from './shiftWork';

/** A kind of special attendance, such as leave or overtime. */
interface SpecialKind {
  id: string;
  name: string;
  /** One character, which the calendar shows in place of the day's number. */
  shortName: string;
}

export interface SpecialApplication extends Application {
  kindId: string;
  /** yyyy-MM-dd HH:mm */
  from: string;
  to: string;
  days: number;
  hours: number;
}

declare module '../../server/database' {
  interface Database {
    specialKinds: SpecialKind[];
    specialApplications: SpecialApplication[];
  }
}

const kinds = [
  ['事假', '事', '家里有事，需要回去一趟'],
  ['病假', '病', '感冒发烧，去医院看病'],
  ['年假', '年', '陪父母出去旅行'],
  ['调休', '调', '店庆加班，申请调休'],
  ['加班', '加', '月末盘点，闭店后留下清点'],
  ['培训', '训', '参加公司的新品培训'],
] as const;

/** One demo application: its kind, how many weeks it lies from the user's last day off, and its state. */
type Wish = [kind: number, weeks: number, state: string];

/**
 * The first number is a position in kinds, so reordering kinds changes what these rows apply for.
 * Together they show all four states.
 */
const ofClerk: Wish[] = [
  [2, 2, '0'],
  [3, 0, '1'],
  [4, -1, '1'],
  [5, -1, '1'],
  [0, -2, '2'],
  [1, -3, '-1'],
];

tables({
  specialKinds: () => kinds.map(([name, shortName], at) => ({ id: String(61 + at), name, shortName })),

  specialApplications(db) {
    const chance = random('specialApplications');
    const anyKind = () => chance.between(0, kinds.length - 1);
    const applicants = db.users.filter((user) => user.type === '2' && (user.storeId === '101' || isManager(user)));
    return applicants.flatMap((user) => {
      const drawn: Wish[] = [
        [anyKind(), 2, chance.chance(0.6) ? '0' : '2'],
        [anyKind(), -chance.between(0, 4), '1'],
      ];
      return (user.code === 'clerk' ? ofClerk : drawn).map(([kind, weeks, state], at) => {
        const offset = lastDayOff(user.id) + 7 * weeks;
        // Position 4 is overtime: an evening that counts as 3 hours and no day.
        const [from, to, days, hours] = kind === 4 ? ['19:00', '22:00', 0, 3] : ['09:30', '17:30', 1, 8];
        // The last argument puts the application before both its date and today: an offset of 10
        // gives 0 less the drawn number, an offset of -9 gives -9 less it. Fields of
        // demoApplication win over those above it.
        return {
          id: `6${user.id}${at}`,
          kindId: db.specialKinds[kind].id,
          from: `${day(offset)} ${from}`,
          to: `${day(offset)} ${to}`,
          days,
          hours,
          reason: kinds[kind][2],
          ...demoApplication(db, user, state, Math.min(offset, 0) - chance.between(2, 4)),
        };
      });
    });
  },
});
