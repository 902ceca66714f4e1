/*
 * Handles requests to change a member's birthday, mobile, state or WeChat binding. A request
 * stores pairs of old and new values and names an approver. To approve, the approver makes two
 * calls in order: the first writes the new values to the member and marks the request as applied,
 * the second sets its state to 1. Requests start at 0; 2 means refused and 3 withdrawn by the
 * applicant.
 */
import { storeSeen } from '../../../stores/staff';
import { leadsStore } from '../../../clerks/charge';
import { userRow } from '../../../clerks/rows';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { memberRow } from '../../rows';
import type { Member } from '../../tables/members';
import type { Changes, MemberChange } from '../tables/memberChanges';

const topic = 'MiraBrelService.vip';
const stateOf = ({ active }: Member) => (active ? '1' : '2');
/** The name of the member's WeChat account; empty when there is none. */
const boundTo = ({ openId, wechat }: Member) => openId && (wechat || '已绑定');
const isPending = ({ state }: MemberChange) => state === '0';

service(`${topic}.QueryVipListForModifyService`, { form: 'invoke', keys: 'department_id search' }, (ask) => {
  const { db, text } = ask;
  const store = storeSeen(ask);
  // The search must equal the whole card number or mobile; a part of it finds nobody.
  return db.members
    .filter(({ storeId, cardNo, mobile }) => storeId === store?.id && [cardNo, mobile].includes(text('search')))
    .map((member) => ({
      VIP_ID: member.id,
      VIP_NAME: member.name,
      CARD_ID: member.cardNo,
      VIP_MOBILE: member.mobile,
      ...birthdayParts(member.birthday),
      VIP_STATE: stateOf(member),
      BINDING_APP: member.openId,
      BINDING_VAL: boundTo(member),
    }));
});

/** The parts of a birthday without leading zeros, as the real server has them. */
function birthdayParts(birthday: string) {
  // 1990-05-09 becomes 1990-5-9 and then the parts 1990, 5 and 9. An empty birthday gives an empty
  // year and leaves month and day undefined.
  const [VIP_BIRTHDAY_YEAR, VIP_BIRTHDAY_MONTH, VIP_BIRTHDAY_DAY] = birthday.replaceAll('-0', '-').split('-');
  return { VIP_BIRTHDAY_YEAR, VIP_BIRTHDAY_MONTH, VIP_BIRTHDAY_DAY };
}

/**
 * Tells who may be named as approver. The list of approvers and the check of a new request both
 * use it, so they can't disagree.
 */
const isApprover = ({ type, enabled, hasLeft, passwordHash }: Ask['user']) =>
  type === '0' && enabled && !hasLeft && passwordHash !== '';

service(
  `${topic}.PageQueryVipArchivesAuditConfigService`,
  { form: 'invoke', keys: 'user_id department_id search state=1 pageindex pageSize' },
  (ask) => {
    const found = ask.db.users.filter((user) => isApprover(user) && ask.matches(user.name, user.code, user.jobNo));
    return pageOf(ask, found, (user) => ({ ...userRow(ask.db, user), DEPOT_NAME: '-' }));
  },
);

/**
 * Runs when a request is made and again when it is applied, because another member may have got
 * the number in between. Index 1 of the pair is the new number. The member herself is left out, so
 * her own number doesn't count as taken.
 */
function refuseKnownMobile({ db }: Ask, { mobile }: Changes, member: Member): void {
  const known = mobile && db.members.find((one) => one.mobile === mobile[1] && one !== member);
  if (known) throw new Refusal(`该手机号已是会员：${known.name}`);
}

service(
  `${topic}.AddVipModifyApplyService`,
  {
    form: 'invoke',
    keys: `vip_id department_id birth_old birth_new mobile_old mobile_new state_old state_new binding_val_old binding_val_new
      remark process_user_id`,
    whose: { process_user_id: 'anybody: head office decides' },
  },
  (ask) => {
    const { db, user, text } = ask;
    const member = byId(db.members, text('vip_id'));
    if (!member) throw new Refusal('没有找到该会员');
    const approver = byId(db.users, text('process_user_id'));
    if (!approver || !isApprover(approver)) throw new Refusal('审批人不存在');
    // The phone may send a birthday without leading zeros, so month and day are padded: 1990-5-9
    // is stored as 1990-05-09. An empty text gives an empty year, and then no birthday change is
    // recorded.
    const [year, ...others] = text('birth_new').split('-');
    // Spreading an empty string adds no key, so changes holds just the fields with a new value.
    // The old values are read from the member, not from the sent *_old keys.
    const changes: Changes = {
      ...(year && { birthday: [member.birthday, [year, ...others.map((part) => part.padStart(2, '0'))].join('-')] }),
      ...(text('mobile_new') && { mobile: [member.mobile, text('mobile_new')] }),
      ...(text('state_new') && { state: [stateOf(member), text('state_new')] }),
      ...(text('binding_val_new') && { binding: [member.openId, text('binding_val_new')] }),
    };
    if (!Object.keys(changes).length) throw new Refusal('没有要变更的资料');
    refuseKnownMobile(ask, changes, member);
    // A member can have one pending request at a time, so two open requests can't hold competing
    // values.
    if (db.memberChanges.some((one) => isPending(one) && one.memberId === member.id)) throw new Refusal('该会员已有待审批的申请');
    db.memberChanges.unshift({
      id: db.newId(),
      memberId: member.id,
      storeId: member.storeId,
      userId: user.id,
      approverId: approver.id,
      reason: text('remark'),
      changes,
      state: '0',
      at: now(),
      decidedAt: '',
      isApplied: false,
    });
  },
);

/** A manager sees all requests of the store. Other users see their own requests, and those that they have to decide. */
function visible(ask: Ask): MemberChange[] {
  const { db, user, store, text } = ask;
  // A user who asks for the whole store without leading it isn't refused, but gets the shorter
  // list of own requests.
  const isWholeStore = text('if_self') === '0' && store !== undefined && leadsStore(ask, store.id);
  return db.memberChanges.filter((one) =>
    isWholeStore ? one.storeId === store.id : [one.userId, one.approverId].includes(user.id),
  );
}

service(
  `${topic}.PageQueryVipModifyApplyService`,
  { form: 'invoke', keys: 'user_id department_id state if_self search pageindex pageSize' },
  (ask) => {
    const { db } = ask;
    // An empty list of states means requests in any state.
    const states = ask.list('state');
    const found = visible(ask).filter(({ state, memberId }) => {
      const { name, mobile, cardNo } = byId(db.members, memberId)!;
      return (!states.length || states.includes(state)) && ask.matches(name, mobile, cardNo);
    });
    // visible and the filter above make new arrays, so sorting in place leaves the stored order
    // alone.
    return pageOf(
      ask,
      found.sort((a, b) => b.at.localeCompare(a.at)),
      (one) => {
        const member = byId(db.members, one.memberId)!;
        const applicant = userRow(db, byId(db.users, one.userId)!);
        return {
          ...memberRow(db, member, ask.user),
          APPLY_ID: one.id,
          STATE: one.state,
          VIP_WECHAT: boundTo(member),
          USER_ID: one.userId,
          USER_NAME: applicant.user_name,
          CREATE_DATE: one.at,
        };
      },
    );
  },
);

// Counts from the same visible list as the page query, so the number follows the same rights.
service(`${topic}.QueryVipModifyApplyCountService`, { form: 'invoke', keys: 'department_id if_self' }, (ask) => ({
  UN_AUDIT_COUNT: visible(ask).filter(isPending).length,
}));

function find({ db, text }: Ask): MemberChange {
  const found = byId(db.memberChanges, text('apply_id'));
  if (!found) throw new Refusal('申请不存在');
  return found;
}

const lineOf = (modify_code: string, [old_value, new_value]: [string, string]) => ({ modify_code, old_value, new_value });

service(
  `${topic}.QueryVipModifyApplyDetailService`,
  { form: 'invoke', keys: 'apply_id department_id', whose: { apply_id: 'memberChanges' } },
  (ask) => {
    const { db, user } = ask;
    const one = find(ask);
    // The applicant, the approver and a leader of the request's store may read the details.
    if (![one.userId, one.approverId].includes(user.id) && !leadsStore(ask, one.storeId)) throw new Refusal('没有权限');
    const member = byId(db.members, one.memberId)!;
    const { user_id, user_name, user_code, department_name, department_user_id } = userRow(db, byId(db.users, one.userId)!);
    const approver = byId(db.users, one.approverId);
    // The defaults and fallbacks show an unchanged field with its present value as the old one.
    // For a birthday the new value is then the text null-null-null, for the others it is empty. A
    // changed field shows the pair stored with the request, so the old value stays readable after
    // the member has been updated.
    const { birthday = [member.birthday, 'null-null-null'], mobile, state, binding } = one.changes;
    return {
      state: one.state,
      subList: [
        lineOf('VIP_MOBILE', mobile ?? [member.mobile, '']),
        lineOf('VIP_STATE', state ?? [stateOf(member), '']),
        // The account's name is also shown after the account was unbound.
        lineOf('BINDING_VAL', [boundTo({ ...member, openId: binding?.[0] ?? member.openId }), binding?.[1] ?? '']),
      ],
      old_birth: birthday[0],
      new_birth: birthday[1],
      vip_name: member.name,
      card_id: member.cardNo,
      user_id,
      user_name,
      user_code,
      department_name,
      department_user_id,
      process_user_name: approver ? `${approver.name}(${approver.code})` : '()',
      process_date: one.decidedAt,
      remark: one.reason,
    };
  },
);

/** The request that the call names. The caller has to be its approver. */
function findToDecide(ask: Ask): MemberChange {
  const one = find(ask);
  if (one.approverId !== ask.user.id) throw new Refusal('您不是该申请的审批人');
  // A request that was decided or withdrawn can't be applied or decided again.
  if (!isPending(one)) throw new Refusal('该申请已处理');
  return one;
}

service(`${topic}.UpdateVipDataService`, { form: 'invoke', keys: 'apply_id', whose: { apply_id: 'memberChanges' } }, (ask) => {
  const one = findToDecide(ask);
  const member = byId(ask.db.members, one.memberId)!;
  const { birthday, mobile, state, binding } = one.changes;
  // Must stay ahead of the first write, so that a number taken meanwhile stops the call before the
  // member is partly changed.
  refuseKnownMobile(ask, one.changes, member);
  if (birthday) member.birthday = birthday[1];
  if (mobile) member.mobile = mobile[1];
  if (state) member.active = state[1] === '1';
  // Any change of the binding clears the account id, whatever new value was sent.
  if (binding) member.openId = '';
  // The request is still pending after this. The mark lets the state call approve it and bars
  // refusal and withdrawal. Until then, a repeated call writes the same values again.
  one.isApplied = true;
});

service(
  `${topic}.UpdateVipModifyApplyStateService`,
  { form: 'invoke', keys: 'apply_id state', whose: { apply_id: 'memberChanges' } },
  (ask) => {
    const state = ask.text('state');
    // Uses find, not findToDecide, because the applicant may withdraw and a repeated call meets a
    // request that is no longer pending.
    const known = find(ask);
    // After a lost answer the phone sends the same state again. That isn't an error.
    if (known.state === state && [known.userId, known.approverId].includes(ask.user.id)) return;
    // Withdrawal belongs to the applicant and ends once the new values have been written to the
    // member. decidedAt stays empty, since nobody has decided.
    if (state === '3') {
      if (known.userId !== ask.user.id) throw new Refusal('只能撤回自己的申请');
      if (!isPending(known) || known.isApplied) throw new Refusal('该申请已处理');
      known.state = state;
      return;
    }
    const one = findToDecide(ask);
    if (!['1', '2'].includes(state)) throw new Refusal('审批结果不正确');
    // Approval needs the new values to be written already, and refusal needs them not to be. So 1
    // with isApplied false is refused, and so is 2 with isApplied true; the message tells which
    // case it was.
    if (one.isApplied !== (state === '1')) throw new Refusal(one.isApplied ? '会员资料已变更，不能再拒绝' : '会员资料还没有变更');
    Object.assign(one, { state, decidedAt: now() });
  },
);
