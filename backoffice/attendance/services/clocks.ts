import { day, now, timeText } from '../../server/days';
import { type Ask, Refusal, service } from '../../server/service';
import { askedClerk, askedStore } from '../../stores/staff';
import { distanceTo, hourOf, scheduleRow, shiftRow } from '../rows';
import { byDay, clockOf, dueTime, isOffTime, readKind, type Work, workOf } from '../work';

const app = 'com.kelo.appservice.impl';

service(`${app}.VQQueryDepotInfoService`, { form: 'invoke', keys: 'depot_id user_id loc_x loc_y' }, (ask) => {
  const store = askedStore(ask);
  return { loc_x: store.lng ?? '', loc_y: store.lat ?? '', department_add: store.address, distances: distanceTo(ask, store) };
});

/** Hours after the end of a night shift in which the clerk can still clock out. */
const hoursToLeave = 6;

/**
 * The caller's shifts of a day. Last night's shift comes first until `hoursToLeave` hours after its end. For so long, the same
 * shift of the coming night is left out.
 */
function shiftsToClock({ db, user }: Ask, storeId: string, date: string): Work[] {
  const on = (one: string) => workOf(db, one, { storeId, userId: user.id });
  const since = timeText(new Date(Date.now() - hoursToLeave * 3600_000));
  const isRunning = (work: Work) => [day(), since].every((time) => dueTime(db, work, '下班') > time);
  const running = date === day() ? on(day(-1)).filter(isRunning) : [];
  return [...running, ...on(date).filter((work) => !running.some(({ shiftId }) => shiftId === work.shiftId))];
}

service('keloOaBrelService.appservice.VQQueryDepotDayUserShiftService', { form: 'invoke', keys: 'depotId date' }, (ask) =>
  shiftsToClock(ask, ask.text('depotId'), ask.text('date')).map((work) => ({
    ...shiftRow(ask.db, work.shiftId),
    startClockTime: hourOf(clockOf(work, '上班')?.at),
    endClockTime: hourOf(clockOf(work, '下班')?.at),
  })),
);

function clockNow(ask: Ask): string {
  const [kind, at] = [readKind(ask.text('clock_type')), now()];
  const work = shiftsToClock(ask, askedStore(ask).id, day()).find(({ shiftId }) => shiftId === ask.text('shiftId'));
  if (!work) throw new Refusal('今日没有该班次的排班');
  if (clockOf(work, kind)) throw new Refusal(`该班次已打过${kind}卡`);
  const state = isOffTime(ask.db, work, kind, at) ? '2' : '0';
  ask.db.clocks.push({ id: ask.db.newId(), scheduleId: work.id, kind, at, state, place: ask.text('locate'), remark: '' });
  return hourOf(at);
}

/** The call names no shift, so the clock goes to the day's first shift without such a clock. */
function clockAfterwards(ask: Ask): string {
  const [kind, date] = [readKind(ask.text('clock_type')), ask.text('date')];
  const whose = { storeId: askedStore(ask).id, userId: ask.user.id };
  const work = date.length === 10 && date <= day() && workOf(ask.db, date, whose).find((one) => !clockOf(one, kind));
  if (!work) throw new Refusal('当天没有需要补签的班次');
  const at = dueTime(ask.db, work, kind) || `${date} ${now().slice(11)}`;
  ask.db.clocks.push({ id: ask.db.newId(), scheduleId: work.id, kind, at, state: '1', place: '', remark: ask.text('remark') });
  return hourOf(at);
}

service(
  `${app}.VQAddSignedService`,
  {
    form: 'invoke',
    keys: ['type=签到 depot_id user_id clock_type locate shiftId', 'type=补签 depot_id user_id clock_type date remark'],
  },
  (ask) => (ask.text('type') === '签到' ? clockNow(ask) : clockAfterwards(ask)),
);

service(`${app}.VQQueryUserSignedService`, { form: 'invoke', keys: 'user_id queryDate' }, (ask) =>
  workOf(ask.db, ask.text('queryDate'), { userId: askedClerk(ask).id }).flatMap(({ shiftId, date, clocks }) =>
    clocks.map(({ kind, at, state }) => ({ shiftId, date, clock_type: kind, time: hourOf(at), clockState: state })),
  ),
);

// After a change of stores a clerk keeps the days in the former store, so the call's store doesn't narrow the list.
service(
  'com.kelo.app.service_ckdepot.VQQueryUserPlanshiftDetailService',
  { form: 'invoke', keys: 'depot_id user_id queryDate' },
  (ask) => {
    const days = byDay(workOf(ask.db, ask.text('queryDate'), { userId: askedClerk(ask).id }));
    return Object.fromEntries(days.map(([date, works]) => [date, works.map((work) => scheduleRow(ask.db, work))]));
  },
);
