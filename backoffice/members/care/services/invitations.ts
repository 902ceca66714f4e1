/*
 * Records invitations of members to a store and lists what became of them. Invitations are
 * appended to `db.invitations`, and the code here and in `conversions` takes a later position to
 * mean a later invitation. `conversions` links each sale to one invitation; the lists use this to
 * show purchases, to leave out members who have already bought, or to find those who have.
 */
import { figures } from '../../../reports/figures';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { boughtWithin, isBornWithin, isFound, type Listed, listed, listRow } from '../../list/listing';
import { askedInvitations, conversions } from '../conversions';
import type { Invitation } from '../tables/invitations';

const path = 'mira-service-mobile/api/mobile/vipinvite';

service(`${path}/page/invite`, { form: 'microservice', keys: 'pageIndex pageSize vipId' }, (ask) => {
  const { db } = ask;
  const { id } = memberOf(ask);
  const own = db.invitations.filter(({ memberId }) => memberId === id);
  // `conversions` uses `own` only to choose the member and returns the stored invitation objects
  // themselves, so the rows below can compare them by identity.
  const bought = conversions(db, own);
  return pageOf(ask, own.reverse(), (one) => {
    const bills = bought.filter(({ invitation }) => invitation === one).map(({ bill }) => bill);
    // The sales come latest first, so `at(-1)` is the earliest: after purchases on 5 and 9 March,
    // `BUY_DATE` is 5 March, while `BUY_SUM` covers both.
    return {
      LOG_ID: one.id,
      RESULT: Number(one.result),
      INVITE_DATE: one.appointmentAt,
      CREATE_DATE: one.createdAt,
      CLERK_NAME: byId(db.users, one.clerkId)?.name ?? '',
      IS_BUY: bills.length ? 1 : 0,
      BUY_DATE: bills.at(-1)?.soldAt ?? '',
      BUY_SUM: figures(bills).amount,
    };
  });
});

/**
 * Moves the appointment only; the result, the clerk, the store and the creation time stay. The
 * invitation must belong to the member in the call, otherwise it is treated as not found.
 */
function changeDay(ask: Ask, appointmentAt: string): string {
  const { db, text } = ask;
  const invitation = byId(db.invitations, text('logId'));
  if (!invitation || invitation.memberId !== text('vipId')) throw new Refusal('邀约记录不存在');
  invitation.appointmentAt = appointmentAt;
  return invitation.id;
}

/** Records a new invitation or, with `logId`, changes the day of an existing one. */
service(
  `${path}/update/invite`,
  {
    form: 'microservice',
    keys: ['vipId inviteResult inviteDate clerkId departmentId', 'vipId logId inviteResult=1 inviteDate'],
    whose: { logId: 'invitations' },
  },
  (ask) => {
    const { db, text } = ask;
    const member = memberOf(ask);
    const appointmentAt = text('inviteDate');
    // The fixed pattern makes the text comparison with `now()` a comparison of times. The test
    // stands before the branch, so it holds for new and for changed appointments.
    if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(appointmentAt) || appointmentAt < now()) throw new Refusal('预约日期不正确');
    // Must come before the next checks, because a call that changes a day sends no `clerkId`.
    if (text('logId')) return changeDay(ask, appointmentAt);
    if (text('clerkId') !== ask.user.id) throw new Refusal('只能登记自己的邀约');
    if (!['1', '2', '3', '4'].includes(text('inviteResult'))) throw new Refusal('预约结果不正确');
    const storeId = text('departmentId') || member.storeId;
    const invitation: Invitation = {
      id: db.newId(),
      memberId: member.id,
      clerkId: text('clerkId'),
      storeId,
      result: text('inviteResult'),
      appointmentAt,
      createdAt: now(),
    };
    // Has to append: the last invitation of a member in this array is taken as the latest one.
    db.invitations.push(invitation);
    return invitation.id;
  },
);

/**
 * A member who has never bought anything has no `bought.last` and gets no notice of a long
 * absence.
 */
const noticesOf = (member: Listed) => ({
  VIP_BIRTHDAY: isBornWithin(8)(member) ? '即将生日' : '',
  VIP_NOTICES: member.bought.last && !boughtWithin(180)(member) ? ['久未到店'] : [],
});

/** The members who have said that they will come, but haven't bought anything since. */
service(
  `${path}/page/query/success`,
  { form: 'microservice', keys: 'pageIndex pageSize keyword orderType clerkId departmentId' },
  (ask) => {
    const { db, text } = ask;
    const isAsked = askedInvitations(ask);
    // A later entry for the same key replaces the earlier one, so each member keeps only the last
    // invitation.
    const latest = new Map(db.invitations.map((one) => [one.memberId, one]));
    const buyers = new Set(conversions(db).map(({ invitation }) => invitation.id));
    // The filter runs after the latest invitation is chosen. A member who accepted on 1 May but
    // has a newer invitation with another result isn't waiting, and a newer one from a store
    // outside the call also hides the older one.
    const waiting = [...latest.values()].filter((one) => one.result === '1' && !buyers.has(one.id) && isAsked(one));
    const order = (one: Invitation) => (text('orderType') ? one.appointmentAt : one.createdAt);
    // Without `orderType`, the newest invitations come first. "0" puts the earliest appointment
    // first, and any other value the latest.
    const direction = text('orderType') === '0' ? 1 : -1;
    // The rows are matched to `waiting` by position below, so this list must keep its order and
    // length; `isFound` may filter only after the pairing.
    const members = listed(
      db,
      waiting.map(({ memberId }) => byId(db.members, memberId)!),
    );
    const found = waiting
      .map((one, at) => ({ one, member: members[at]! }))
      .filter(({ member }) => isFound(ask, member))
      .sort((a, b) => direction * order(a.one).localeCompare(order(b.one)));
    return pageOf(ask, found, ({ one, member }) => ({
      ...listRow(ask, member),
      ...noticesOf(member),
      LOG_ID: one.id,
      INVITE_DATE: one.appointmentAt,
      CLERK_NAME: byId(db.users, one.clerkId)?.name ?? '',
    }));
  },
);

/** The members who were invited and then bought something in the period. */
service(
  `${path}/page/query/vip/list`,
  {
    form: 'microservice',
    keys: 'pageIndex pageSize departmentId clerkId keyword begDate endDate',
  },
  (ask) => {
    const { db } = ask;
    const isAsked = askedInvitations(ask);
    // The period applies to the sale, so the invitation may be older than `begDate`.
    const buyers = conversions(db).filter(({ invitation, bill }) => isAsked(invitation) && ask.during(bill.soldAt));
    // The set keeps the first place of each member, and as the sales come latest first, members
    // are ordered by their latest sale in the period.
    const members = [...new Set(buyers.map(({ bill }) => bill.memberId))].map((id) => byId(db.members, id)!);
    return pageOf(
      ask,
      listed(
        db,
        members.filter((member) => isFound(ask, member)),
      ),
      (member) => ({
        ...listRow(ask, member),
        ...noticesOf(member),
        clerk_id: member.clerkId,
        // Shows whether the member's own clerk follows her, not whether the caller does.
        concern: member.followerIds.includes(member.clerkId || ask.user.id) ? '0' : '-1',
      }),
    );
  },
);
