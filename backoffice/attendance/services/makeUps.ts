/*
 * Lets staff apply for a clock they did not make, and lets approvers list and decide these
 * applications. An application starts in `makeUps` with state "0"; `settle` checks the caller and
 * changes the state, and agreement then adds a row to `clocks`. Schedule line and kind together
 * tie an application to its clock. The list and the pending count both go through `toDecide`, so
 * they cover the same applications.
 */
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal, service } from '../../server/service';
import { applicantRow, askedApplication, inStates, newApplication, ofApprover, settle, toDecide } from '../approval';
import { askedClerk } from '../../stores/staff';
import { hourOf, shiftRow } from '../rows';
import type { MakeUp } from '../tables/shiftWork';
import { readKind, timeOfClock } from '../work';

const records = 'keloBrelService.service.signrecord';

function makeUpRow(db: Database, makeUp: MakeUp) {
  // If the schedule line is gone, the row still appears, with an empty date and shift name.
  const { shiftId = '', date = '' } = byId(db.schedules, makeUp.scheduleId) ?? {};
  return {
    ...applicantRow(db, makeUp),
    lateClasses: `${date} ${shiftRow(db, shiftId).shiftName} ${makeUp.kind}`,
    time: hourOf(makeUp.time),
    approveState: Number(makeUp.state),
    stateText: makeUp.state === '-1' ? '已撤回' : '',
    approveName: byId(db.users, makeUp.decidedBy)?.name ?? '',
    approveTime: makeUp.decidedAt,
    appointUserId: makeUp.approverId,
    appointApproveName: byId(db.users, makeUp.approverId)?.name ?? '',
  };
}

/**
 * Fits clocks and applications alike, since both carry a schedule line and a kind.
 */
const isOfClock = (scheduleId: string, kind: string) => (one: { scheduleId: string; kind: string }) =>
  one.scheduleId === scheduleId && one.kind === kind;

service(
  `${records}.QueryUserApplicationRecordService`,
  { form: 'invoke', keys: 'planshiftDetailId clockType clerkId shiftId', whose: { planshiftDetailId: 'schedules' } },
  (ask) => {
    const { id } = askedClerk(ask);
    const ofClock = ask.db.makeUps.filter(isOfClock(ask.text('planshiftDetailId'), readKind(ask.text('clockType'))));
    // New applications are pushed at the end, so the last match is the latest one. An earlier
    // refused one stays hidden behind it.
    const last = ofClock.filter(({ userId }) => userId === id).at(-1);
    return last ? makeUpRow(ask.db, last) : {};
  },
);

service(
  `${records}.SaveAttendanceApplicationService`,
  {
    form: 'invoke',
    keys: 'planshiftdetailId clockType reason time appointUserId? roleId depotId shiftId',
    whose: { planshiftdetailId: 'schedules', appointUserId: ofApprover },
  },
  (ask) => {
    const { db } = ask;
    const [line, kind] = [byId(db.schedules, ask.text('planshiftdetailId')), readKind(ask.text('clockType'))];
    // An unknown id leaves `line` undefined, which fails the first comparison and is refused as
    // well. Today's shifts are allowed, later ones are not.
    if (line?.userId !== ask.user.id || line.date > day()) throw new Refusal('没有可以补打的排班');
    const isSame = isOfClock(line.id, kind);
    if (db.clocks.some(isSame)) throw new Refusal(`该班次已打过${kind}卡`);
    // Only a pending application blocks another; after a refusal or withdrawal the user can apply
    // again.
    if (db.makeUps.some((one) => isSame(one) && one.state === '0')) throw new Refusal('已有待审批的补打申请');
    // Of the time sent, only the "HH:mm" is used; the rest follows from the schedule line and
    // kind.
    const time = timeOfClock(db, line, kind, hourOf(ask.text('time')));
    // `storeId` must follow the spread to replace the one from `newApplication`: without an
    // appointed approver, the managers of the shift's store decide. A refusal in `newApplication`
    // comes before anything is stored.
    db.makeUps.push({ ...newApplication(ask), storeId: line.storeId, scheduleId: line.id, kind, time });
  },
);

service(`${records}.QueryApplicationRecordItemService`, { form: 'invoke', keys: 'id', whose: { id: 'makeUps' } }, (ask) =>
  makeUpRow(ask.db, askedApplication(ask, ask.db.makeUps)),
);

service(
  `${records}.UpdateAttendanceApplicationService`,
  { form: 'invoke', keys: 'id state', whose: { id: 'makeUps' } },
  (ask) => {
    const { db } = ask;
    const makeUp = askedApplication(ask, db.makeUps);
    // Throws before changing anything if the caller may not do this or the application is already
    // settled.
    settle(ask, makeUp, ask.text('state'));
    // Read after `settle`, because `state` has to be the new one.
    const { scheduleId, kind, time, reason, state } = makeUp;
    // The clerk may have made the clock after all while the application waited.
    if (state === '1' && !db.clocks.some(isOfClock(scheduleId, kind))) {
      // Takes the time applied for, not the time of approval, and keeps the reason as the remark.
      db.clocks.push({ id: db.newId(), scheduleId, kind, at: time, state: '1', place: '', remark: reason });
    }
  },
);

const approver = 'user_id depotId searchStr roleGrade';

service(
  `${records}.QueryAllFillClockApplicationService`,
  { form: 'invoke', keys: `${approver} state pageindex pageSize` },
  (ask) =>
    ask.page(
      inStates(toDecide(ask, ask.db.makeUps), ask.list('state')).map((one) => {
        // The list sends the state under a key in capitals, while the single record keeps
        // `approveState`.
        const { approveState, ...row } = makeUpRow(ask.db, one);
        return { ...row, APPROVESTATE: approveState };
      }),
    ),
);

// Counts what still waits for the caller; a search text narrows the number as it does the list.
service(
  `${records}.QueryPendingFillClockNumService`,
  { form: 'invoke', keys: approver },
  (ask) => inStates(toDecide(ask, ask.db.makeUps), ['0']).length,
);
