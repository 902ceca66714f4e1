/*
 * Moves members between clerks and the pool of their store, and handles the applications of clerks
 * for pool members. A member is in the pool while her clerkId is empty. Each change of clerk goes
 * through assign, which also decides the applications still open for these members. The checks
 * come before the change, so a call gives away all the members it names or none.
 */
import { storeInCharge } from '../../../clerks/charge';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { isFound } from '../../list/listing';
import type { Member } from '../../tables/members';
import { assign, clerkOfStore, openApplications, poolOf } from '../ownership';

const vip = 'keloBrelService.service.vip';

service(
  `${vip}.VipCommonPoolByDepoterUpdateService`,
  { form: 'invoke', keys: 'clerk_id clerk_name vip_ids create_name department_id' },
  (ask) => {
    const clerk = clerkOfStore(ask, ask.text('clerk_id'));
    // Unknown ids stay in the list as undefined. They then fail the filter below, which makes the
    // counts differ.
    const members = ask.list('vip_ids').map((id) => byId(ask.db.members, id));
    // Members whom the clerk has already count as free: an earlier try gave them to her, but its answer was lost.
    const free = members.filter((member) => member?.storeId === clerk.storeId && ['', clerk.id].includes(member.clerkId));
    // If one of three chosen members has another clerk, free holds 2 of 3 and the whole call is
    // refused. An empty choice needs the first test, since 0 < 0 is false.
    if (!free.length || free.length < members.length) throw new Refusal('所选会员中有人已不在公共池，请重新选择');
    assign(ask.db, free as Member[], clerk.id);
  },
);

/**
 * Pool members have an empty clerkId, so without the first test an empty id would match the whole
 * pool instead of nobody.
 */
const membersOf = ({ db, text }: Ask, clerkId: string): Member[] =>
  db.members.filter((member) => clerkId && member.clerkId === clerkId && member.storeId === text('department_id'));

service(`${vip}.VipByClerkerUpdatesService`, { form: 'invoke', keys: 'clerk_id clerk_name create_name department_id' }, (ask) => {
  // Called for its check that the user is in charge of the store; the result isn't needed.
  storeInCharge(ask, ask.text('department_id'));
  // No application has an empty clerk, so assign declines those still at state 0 for these
  // members. They don't come back to life when the members return to the pool.
  assign(ask.db, membersOf(ask, ask.text('clerk_id')), '');
});

const transferKeys = 'old_clerk_id vip_id new_clerk_id op_type create_name department_id';

service(
  `${vip}.VipCommonPoolByclerkerUpdateService`,
  {
    form: 'invoke',
    keys: [`${transferKeys} search_key`, `${transferKeys} new_clerk_name search_key?`, transferKeys],
    whose: { old_clerk_id: 'person', new_clerk_id: 'person' },
  },
  (ask) => {
    const { db, text, list } = ask;
    storeInCharge(ask, text('department_id'));
    // An op_type of 1 hands members to another clerk; any other value returns them to the pool.
    const isTransfer = text('op_type') === '1';
    // Without ids the search below picks the members. That is allowed for a transfer, but members
    // to be released must be named.
    if (!isTransfer && !text('vip_id')) throw new Refusal('请选择要解绑的会员');
    const clerkId = isTransfer ? clerkOfStore(ask, text('new_clerk_id')).id : '';
    // The set drops repeated ids, so its size can be compared with the number of members found: a,
    // a, b counts as 2.
    const ids = new Set(list('vip_id'));
    const members = membersOf(ask, text('old_clerk_id')).filter((member) =>
      ids.size ? ids.has(member.id) : isFound(ask, member),
    );
    // With named ids, one member who has meanwhile gone to another clerk stops the whole call.
    // Without ids the size is 0 and this never refuses.
    if (members.length < ids.size) throw new Refusal('所选会员已不属于该导购，请刷新后重试');
    assign(db, members, clerkId);
  },
);

/** Member lists don't send a store, so the clerk has to work in the members' own store. */
service('MiraBrelService.Vip.UpdateVipExtendClerkService', { form: 'invoke', keys: 'vip_ids clerk_id *' }, (ask) => {
  const { db, text, list } = ask;
  const members = list('vip_ids').map((id) => byId(db.members, id));
  const [first] = members;
  // Covers both an empty list and an unknown first id. The first member is needed because her
  // store stands in for the department_id that this call lacks.
  if (!first) throw new Refusal('会员不存在');
  const clerk = clerkOfStore(ask, text('clerk_id'), first.storeId);
  // A later unknown id is refused here too, since undefined differs from the clerk's store.
  if (members.some((member) => member?.storeId !== clerk.storeId)) throw new Refusal('所选会员中有人不属于该导购的店铺');
  assign(db, members as Member[], clerk.id);
});

service(`${vip}.VipCommonPoolInsertService`, { form: 'invoke', keys: 'vip_id clerk_id' }, (ask) => {
  const { db, user, text } = ask;
  // The sent clerk_id has to be the caller's own, and the application is stored under the user's
  // id.
  if (text('clerk_id') !== user.id) throw new Refusal('只能为自己申请会员');
  if (!poolOf(ask).some(({ id }) => id === text('vip_id'))) throw new Refusal('该会员已有专属导购');
  // The pool check above comes first, because an application for a member outside the pool no
  // longer counts as open.
  if (openApplications(ask, user.id).some(({ memberId }) => memberId === text('vip_id'))) throw new Refusal('您已申请该会员 ');
  db.poolApplications.push({ id: db.newId(), memberId: text('vip_id'), clerkId: user.id, state: '0' });
});

service(
  `${vip}.VipClerkerByDepoterUpdateService`,
  { form: 'invoke', keys: 'user_id clerk_id clerk_name create_name vip_id state department_id' },
  (ask) => {
    const { db, text } = ask;
    const clerk = clerkOfStore(ask, text('clerk_id'));
    // clerk_id names the applicant. An application that has lapsed isn't among the open ones, so
    // it is refused like one that was decided before.
    const application = openApplications(ask, clerk.id).find(({ memberId }) => memberId === text('vip_id'));
    if (!application) throw new Refusal('该申请已处理');
    // Approval goes through assign: if two clerks applied, this one's application becomes 1 and
    // the other's -1. A refusal changes this application alone, and the other stays open.
    if (text('state') === '1') assign(db, [byId(db.members, application.memberId)!], clerk.id);
    else application.state = '-1';
  },
);
