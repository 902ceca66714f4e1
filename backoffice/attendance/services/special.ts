/*
 * Takes applications for special attendance from filing to decision. SaveSpecialAttAppService
 * checks and stores a new one, and settle then changes its state, whether the applicant withdraws
 * it or an approver decides. The lists and counts start from one of two selections: `own` for the
 * applicant and `awaited` for the approver. Because a list and its count share the selection, they
 * agree on which applications belong to the user.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { type Ask, Refusal, service } from '../../server/service';
import { applicantRow, approvers, askedApplication, inStates, newApplication, ofApprover, settle, toDecide } from '../approval';
import { personRow } from '../../stores/staff';
import { specialRow } from '../rows';
import type { SpecialApplication } from '../tables/special';

const special = 'keloBrelService.service.specialattendance';
const ofKind = 'anybody: all stores have the same kinds of leave';
const ofApplication = { id: 'specialApplications' } as const;

/** "沈佳慧(MH1014)"; "()" when there is no such user. */
function nameOf(db: Database, userId: string): string {
  const { name = '', jobNo = '' } = byId(db.users, userId) ?? {};
  return `${name}(${jobNo})`;
}

/**
 * approveName is the user who decided and appointName the one who was asked to. They come from
 * different fields and may differ.
 */
const applicationRow = (db: Database, application: SpecialApplication) => ({
  ...applicantRow(db, application),
  ...specialRow(db, application),
  approveName: nameOf(db, application.decidedBy),
  approveDate: application.decidedAt,
  appointName: nameOf(db, application.approverId),
});

/**
 * Filters by state before paging, so a page holds only applications in the asked states. These
 * lists carry the state as a number in STATE, while the service for a single application uses
 * `state`.
 */
const listed = (ask: Ask, applications: SpecialApplication[]) =>
  ask.page(
    inStates(applications, ask.list('state')).map((one) => ({ ...applicationRow(ask.db, one), STATE: Number(one.state) })),
  );

/**
 * Goes by the calling user and not by a sent user_id.
 */
const own = ({ db, user }: Ask) => db.specialApplications.filter(({ userId }) => userId === user.id);

function awaited(ask: Ask): SpecialApplication[] {
  const kindIds = ask.list('specialShiftId');
  // toDecide first narrows the list to what this caller may decide. The kind '-1' then stands for
  // all kinds, even if others are sent with it.
  return toDecide(ask, ask.db.specialApplications).filter(({ kindId }) => kindIds.includes('-1') || kindIds.includes(kindId));
}

service(`${special}.QueryVqSpecialShiftsService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.specialKinds.map(({ id, name, shortName }) => ({ specialShiftId: id, specialShiftName: name, shortName })),
);

// USER_DEPT shows the name of the user's first role only, or '-' when that role isn't found.
service(
  `${special}.QueryAppointUserListService`,
  { form: 'invoke', keys: 'user_id depotId searchStr pageindex pageSize' },
  (ask) =>
    ask.page(
      approvers(ask.db)
        .filter(({ name, jobNo }) => ask.matches(name, jobNo))
        .map((user) => ({ ...personRow(user), USER_DEPT: byId(ask.db.roles, user.roleIds[0])?.name ?? '-' })),
    ),
);

service(
  `${special}.SaveSpecialAttAppService`,
  {
    form: 'invoke',
    keys: 'special_shift_id begin_date end_date days hours reason appoint_user_id depot_id role_id',
    whose: { special_shift_id: ofKind, appoint_user_id: ofApprover },
  },
  (ask) => {
    const [kindId, from, to] = ['special_shift_id', 'begin_date', 'end_date'].map((name) => ask.text(name));
    const [days, hours] = [ask.number('days'), ask.number('hours')];
    if (!byId(ask.db.specialKinds, kindId)) throw new Refusal('申请类型不存在');
    // The times are compared as texts. This gives the right order only while both have the same
    // form, with leading zeros and the largest unit first.
    if (to < from) throw new Refusal('结束时间必须大于开始时间');
    if (days < 0 || hours < 0) throw new Refusal('天数和小时数不能小于0');
    // A second application may begin in the minute in which the first one ends, such as at noon.
    const isTaken = own(ask).some(
      (one) => ['0', '1'].includes(one.state) && (one.from === from || (one.from < to && from < one.to)),
    );
    // Only pending and agreed applications block a period. With one from 09:00 to 12:00, a new one
    // from 12:00 to 18:00 passes, since 12:00 < 12:00 is false, while 11:00 to 13:00 is refused.
    // The separate test for equal starts also catches a new period without length, which the
    // strict comparisons would let through at that point.
    if (isTaken) throw new Refusal('该时间段已有申请');
    // newApplication supplies the fields that all kinds of application share. The fields written
    // after it belong to this kind and would win over equal names.
    ask.db.specialApplications.push({ ...newApplication(ask), kindId, from, to, days, hours });
  },
);

service(
  `${special}.QueryPersonalSpeAttAppRecordService`,
  { form: 'invoke', keys: 'user_id depot_id state pageindex pageSize' },
  (ask) => listed(ask, own(ask)),
);

service(
  `${special}.QueryPersonalPendingApplicaService`,
  { form: 'invoke', keys: 'user_id' },
  (ask) => inStates(own(ask), ['0']).length,
);

/**
 * The list and the count take the same filters, so their common keys are kept in one place.
 */
const approver = 'user_id depotId searchStr specialShiftId roleGrade';
const whose = { specialShiftId: ofKind } as const;

service(
  `${special}.QueryClerkOrManagerAppRecordService`,
  { form: 'invoke', keys: `${approver} state pageindex pageSize`, whose },
  (ask) => listed(ask, awaited(ask)),
);

// Counts the pending part of what the approver's list shows for the same kinds.
service(
  `${special}.QueryClerkOrManagerPendingApplicaService`,
  { form: 'invoke', keys: approver, whose },
  (ask) => inStates(awaited(ask), ['0']).length,
);

service(`${special}.QuerySpeAttAppRecordItemService`, { form: 'invoke', keys: 'id', whose: ofApplication }, (ask) => {
  const application = askedApplication(ask, ask.db.specialApplications);
  // `state` comes last in the object, so the answer holds it as a number whatever the row
  // contains.
  return { ...applicationRow(ask.db, application), state: Number(application.state) };
});

// Withdrawing is a settlement with the fixed state '-1', so it takes the same path as an
// approver's decision.
service(`${special}.BackoutSpecialAttAppService`, { form: 'invoke', keys: 'id', whose: ofApplication }, (ask) =>
  settle(ask, askedApplication(ask, ask.db.specialApplications), '-1'),
);

service(`${special}.ApproveSpecialAttAppService`, { form: 'invoke', keys: 'id state', whose: ofApplication }, (ask) =>
  settle(ask, askedApplication(ask, ask.db.specialApplications), ask.text('state')),
);
