/*
 * Records one sign-in a day, pays gold for it and for several days in a row, and tells the
 * calendar, the current run and the rules. The run isn't stored but counted back from db.signIns,
 * so a new sign-in must be added before its extra gold is worked out.
 */
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { Refusal, service } from '../../server/service';
import { changeGold, ownId, ruleOf } from '../gold';

/** The extra gold for several sign-ins in a row. After the longest row the count starts again. */
const extras = (db: Database) => db.goldRules.filter(({ subReason }) => subReason === '10010002');
/**
 * At least one extra rule must exist, as Math.max of nothing is -Infinity.
 */
const longest = (db: Database) => Math.max(...extras(db).map(({ from }) => from));

/** For how many days in a row the user has signed in, up to today or, if she hasn't signed in today, up to yesterday. */
function runOf(db: Database, userId: string): number {
  const days = new Set(db.signIns.flatMap((one) => (one.userId === userId ? one.day : [])));
  const first = days.has(day()) ? 0 : 1;
  let run = 0;
  // With sign-ins on the three days before today but none today, first is 1 and the loop counts 3.
  while (days.has(day(-first - run))) run++;
  return run;
}

service('MiraBrelService.sign.UserSignInService', { form: 'invoke', keys: 'userId' }, (ask) => {
  const { db } = ask;
  const userId = ownId(ask, 'userId');
  if (db.signIns.some((one) => one.userId === userId && one.day === day())) throw new Refusal('今日已签到');
  db.signIns.push({ userId, day: day() });
  const daily = ruleOf(db, '10010001')!;
  changeGold(db, { userId, reason: '1001', subReason: daily.subReason, change: daily.gold });
  // If the longest row is 7, a run of 7 leaves 0, which is turned back into 7 so that the last
  // extra is paid; a run of 8 gives 1.
  const position = runOf(db, userId) % longest(db) || longest(db);
  const extra = extras(db).find(({ from }) => from === position);
  if (extra) changeGold(db, { userId, reason: '1001', subReason: extra.subReason, change: extra.gold, remark: '连续签到' });
  return daily.gold + (extra?.gold ?? 0);
});

service('MiraBrelService.sign.QueryVqWfUserDailyCheckInService', { form: 'invoke', keys: 'userId date' }, (ask) => {
  const userId = ownId(ask, 'userId');
  const month = ask.text('date').slice(0, 7);
  return ask.db.signIns.flatMap((one) => (one.userId === userId && one.day.startsWith(month) ? { CHECK_IN_DATE: one.day } : []));
});

service('MiraBrelService.sign.QueryUserContinueCheckInDayService', { form: 'invoke', keys: 'userId' }, (ask) => {
  const { db } = ask;
  const run = runOf(db, ownId(ask, 'userId'));
  const position = run % longest(db);
  // The position stays below the longest row, so a rule is found. The first match is the nearest
  // one only if the rules are listed by rising from.
  const next = extras(db).find(({ from }) => from > position)!;
  return { CHECK_IN_DAY: run, NEED_DAY: next.from - position, RECEIVE_SUM: next.gold };
});

service('MiraBrelService.sign.QuerySignInRuleService', { form: 'invoke', keys: '' }, ({ db }) =>
  db.goldRules.filter(({ reason }) => reason === '1001').map(({ from, gold }) => ({ require_num: from, receive_sum: gold })),
);
