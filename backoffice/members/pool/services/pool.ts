/*
 * Answers the calls about a store's pool of members and about the clerks who look after members or
 * apply for them. A member list joins a source, which is a function from the call to its members,
 * with a test built from the call's filters, and `answer` turns the two into one sorted page. The
 * `invoke` names and the `microservice` paths share the sources and differ in how they read the
 * filters. The clerk lists go another way: they count ids with `countBy` and page one row per
 * clerk.
 */
import { storeSeen } from '../../../stores/staff';
import { userRow } from '../../../clerks/rows';
import { byId } from '../../../server/lookup';
import { pageOf as pageOfRows } from '../../../server/paging';
import { service, type Ask } from '../../../server/service';
import { centreFilter } from '../../keys';
import { allOf, filtersOf } from '../../list/filters';
import { inOrder, isFound, listed, pageOf, type Test } from '../../list/listing';
import { centreFilterOf, groups } from '../../list/services/centre';
import { conditionOf } from '../../services/lists';
import type { Member } from '../../tables/members';
import { openApplications, poolOf, worksIn } from '../ownership';

const vip = 'keloBrelService.service.vip';
const common = 'mira-service-mobile/api/mobile/vipcommon';

/** With this `query_type` the list filters by the card types in `viptype_id`. */
const byLevel = '10';

/**
 * Apart from `byLevel`, `query_type` is a position in the conditions of `conditionOf`: "2" keeps
 * the members with a birthday in the next 30 days. Those positions end at 7, so "10" doesn't
 * collide with one of them.
 */
function testOf(ask: Ask): Test {
  const by = filtersOf(ask);
  return allOf(
    by.whether('vip_state', ({ active }) => active),
    ask.text('query_type') === byLevel ? by.oneOf('viptype_id', ({ cardTypeId }) => cardTypeId) : conditionOf(ask, 'query_type'),
  );
}

/**
 * `listed` has to run before the tests and the sorting, as its rows carry the purchase figures in
 * `bought`. Paging comes last, so that a page is cut from the rows already filtered and sorted.
 */
function answer(ask: Ask, members: Member[], test: Test) {
  const found = listed(ask.db, members).filter((member) => isFound(ask, member) && test(member));
  return pageOf(ask, inOrder(ask, found));
}

/**
 * The clerk is the one named in the call, not the caller. An application whose member can't be
 * found adds nothing to the list.
 */
const appliedFor = (ask: Ask): Member[] =>
  openApplications(ask, ask.text('vip_extend_id')).flatMap(({ memberId }) => byId(ask.db.members, memberId) ?? []);

/** The members in the pool for whom the caller has not applied yet. */
function offeredTo(ask: Ask): Member[] {
  // Only the caller's own applications take a member out here; another clerk's application
  // doesn't.
  const own = new Set(openApplications(ask, ask.user.id).map(({ memberId }) => memberId));
  return poolOf(ask).filter(({ id }) => !own.has(id));
}

/**
 * Store and clerk must both match, so members of the same clerk in another store are left out.
 * Without a store the list is empty, because no `storeId` equals undefined.
 */
function membersOfClerk(ask: Ask): Member[] {
  const store = storeSeen(ask);
  return ask.db.members.filter((member) => member.storeId === store?.id && member.clerkId === ask.text('vip_extend_id'));
}

// ------------------------------------------------------------------------------------------------------------ Members

for (const [name, keys, of] of [
  ['VipCommonPoolQueryDepoterService', 'vip_state order_type viptype_id?', poolOf],
  ['VipCommonPoolQueryService', 'clerk_id order_type viptype_id?', offeredTo],
  ['VipCommonPoolRecordQueryService', 'vip_extend_id', appliedFor],
  ['VipCommonPoolRecordByDepoterQueryService', 'vip_extend_id order_type', appliedFor],
] as const) {
  service(`${vip}.${name}`, { form: 'invoke', keys: `pageindex pagesize query_type paramName depot_id ${keys}` }, (ask) =>
    answer(ask, of(ask), testOf(ask)),
  );
}

const keysOfYears = `vipExtendId depotId orderType pageIndex pageSize searchContent ${centreFilter} isNotBuy? date orderBy`;

// `apply/record` and `examine/detail` share one source, so a change to `appliedFor` shows in both.
for (const [path, of] of [
  ['pool', poolOf],
  ['apply/pool', offeredTo],
  ['apply/record', appliedFor],
  ['examine/detail', appliedFor],
] as const) {
  service(`${common}/${path}`, { form: 'microservice JSON', keys: keysOfYears }, (ask) =>
    answer(ask, of(ask), centreFilterOf(ask)),
  );
}

service(`${common}/allocated/detail`, { form: 'microservice JSON', keys: `${keysOfYears} queryType` }, (ask) => {
  // An unknown `queryType` falls back to the first group, so `groups` must not be empty.
  const group = groups.find(({ type }) => type === ask.text('queryType')) ?? groups[0]!;
  return answer(ask, membersOfClerk(ask), allOf(group.test, centreFilterOf(ask)));
});

// ------------------------------------------------------------------------------------------------------------- Clerks

function countBy(ids: string[]): Map<string, number> {
  // The ids a, b, a give a: 2 and b: 1. An id that doesn't occur has no entry, so `has` means at
  // least one.
  const counts = new Map<string, number>();
  for (const id of ids) counts.set(id, (counts.get(id) ?? 0) + 1);
  return counts;
}

const clerkRow = (ask: Ask, id: string) => {
  // The id must belong to an existing user, since the `!` skips the check for a missing one.
  const clerk = userRow(ask.db, byId(ask.db.users, id)!);
  return { vip_extend_id: id, vip_extend: clerk.clerk_name, clerk_img: clerk.clerk_img, clerk_sex: clerk.clerk_sex };
};

/** The store's clerks with their members. A clerk who has left is listed until all her members have another clerk. */
function clerksWithMembers(ask: Ask) {
  const { db } = ask;
  const store = storeSeen(ask);
  // Pool members are counted too, under the empty clerk id, but the rows come from `db.users`, so
  // that count isn't shown.
  const counts = countBy(db.members.filter(({ storeId }) => storeId === store?.id).map(({ clerkId }) => clerkId));
  const clerks = db.users.filter(({ id, storeId, hasLeft }) => storeId === store?.id && (!hasLeft || counts.has(id)));
  return pageOfRows(ask, clerks, ({ id, code }) => ({
    ...clerkRow(ask, id),
    department_user_id: code,
    vip_sum: counts.get(id) ?? 0,
  }));
}

function applicants(ask: Ask) {
  // Clerks without an open application don't appear. The map keeps the order in which each clerk
  // first occurs among the applications.
  const counts = countBy(openApplications(ask).map(({ clerkId }) => clerkId));
  return pageOfRows(ask, [...counts], ([id, apply_count]) => ({ ...clerkRow(ask, id), apply_count }));
}

for (const [name, path, rows] of [
  ['VipAllocateCountQueryService', 'allocated/num', clerksWithMembers],
  ['VipCommonPoolCountQueryService', 'examine/num', applicants],
] as const) {
  service(`${vip}.${name}`, { form: 'invoke', keys: 'pageindex pagesize depot_id' }, rows);
  service(`${common}/${path}`, { form: 'microservice', keys: 'pageIndex pageSize depotId' }, rows);
}

service(`${vip}.VipDistributionByDepterQueryService`, { form: 'invoke', keys: 'pageindex pagesize depot_id' }, (ask) =>
  pageOfRows(ask, ask.db.users.filter(worksIn(storeSeen(ask)?.id)), (user) => userRow(ask.db, user)),
);
