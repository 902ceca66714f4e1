import { tables } from '../../server/database';
import { day } from '../../server/days';
import { demoClocks, demoMakeUps, demoSchedules } from '../demoWork';

/** One shift of one clerk on one day. */
export interface Schedule {
  id: string;
  storeId: string;
  userId: string;
  date: string;
  shiftId: string;
}

export type ClockKind = '上班' | '下班';

export interface Clock {
  id: string;
  scheduleId: string;
  kind: ClockKind;
  /** yyyy-MM-dd HH:mm:ss */
  at: string;
  /** "0" in time, "1" made up, "2" late or early. */
  state: string;
  place: string;
  /** Why the clock was made up later. */
  remark: string;
}

/** What applications of every kind have in common. */
export interface Application {
  id: string;
  userId: string;
  storeId: string;
  reason: string;
  appliedAt: string;
  /** Empty: the managers of the applicant's store decide. */
  approverId: string;
  /** "0" pending, "1" agreed, "2" refused, "-1" withdrawn. */
  state: string;
  decidedBy: string;
  decidedAt: string;
}

/** A clerk's application to add a clock that was missed. */
export interface MakeUp extends Application {
  scheduleId: string;
  kind: ClockKind;
  time: string;
}

declare module '../../server/database' {
  interface Database {
    schedules: Schedule[];
    /** The months ("yyyy-MM") whose plan a store has enabled. An enabled plan is locked. */
    enabledPlans: { storeId: string; month: string }[];
    clocks: Clock[];
    makeUps: MakeUp[];
  }
}

tables({
  schedules: demoSchedules,
  clocks: demoClocks,
  makeUps: demoMakeUps,

  // Last month and this month are enabled; next month is still being planned.
  enabledPlans: (db) =>
    db.stores.flatMap(({ id }) => [day(-new Date().getDate()), day()].map((date) => ({ storeId: id, month: date.slice(0, 7) }))),
});
