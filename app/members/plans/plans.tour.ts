/*
 * Tells the tour how to open the plans pages: under which title, as which user and with which
 * parameters. The parameters are functions of the records, so the ids come from the database that
 * the tour runs on. `planIn` looks for a plan in a given state and `withPlans` for a member with
 * several plans; both leave the member's own fields to `ofMember`.
 */
import type { Openings, Records } from '../../../tools/tour';

type Kind = 'returnPlans' | 'touchPlans';

/** A plan of the clerk's store in this state, with its member, in the form that the lists hand on. */
const planIn =
  (kind: Kind, state: string) =>
  (db: Records): Record<string, unknown> => {
    // There must be a plan in this state in store 101, or reading its member throws. One of clerk
    // 3001 is preferred, and the store's first one stands in for it.
    const own = db[kind].filter((plan) => plan.storeId === '101' && plan.state === state);
    const plan = own.find(({ clerkId }) => clerkId === '3001') ?? own[0]!;
    return { ...ofMember(db, plan.memberId), plan_id: plan.id, msg: state };
  };

function ofMember(db: Records, id: string): Record<string, unknown> {
  const member = db.members.find((one) => one.id === id)!;
  const crade_name = db.cardTypes.find((type) => type.id === member.cardTypeId)!.name;
  return { vip_id: id, vip_name: member.name, crade_name, vip_code: member.cardNo, vip_photo: member.photo };
}

/** A member with a plan that is over and one that isn't. */
const withPlans = (db: Records) => {
  const own = db.returnPlans.filter(({ clerkId }) => clerkId === '3001');
  // `nth > at` keeps a plan from being matched with itself. If the plans belong to members A, B,
  // A, the plan at 0 finds the one at 2, and A is taken.
  return ofMember(db, own.find((plan, at) => own.some((other, nth) => nth > at && other.memberId === plan.memberId))!.memberId);
};

/**
 * A page with several openings has an array, whose entries differ in `name` and in the plan's
 * state.
 */
export const openings: Openings = {
  'html/vip/plan': { title: '会员返单计划', params: withPlans },
  'html/vip/addplan': { title: '添加返单计划', params: withPlans },
  'html/vip/editplan': [
    { name: 'waiting', title: '编辑返单计划', params: planIn('returnPlans', '待审批') },
    { name: 'approved', title: '编辑返单计划', params: planIn('returnPlans', '已审批') },
    { name: 'ended', title: '编辑返单计划', params: planIn('returnPlans', '已总结') },
  ],
  'html/vip/plandetail': { user: 'manager', title: '返单计划详情', params: planIn('returnPlans', '待审批') },
  'html/vip/vip_order_plan': { title: '返单计划详情', params: planIn('returnPlans', '已销售') },
  'html/vip/insert': { title: '会员感动计划', params: planIn('touchPlans', '已审批') },
  'html/vip/addinsert': { title: '添加感动计划', params: planIn('returnPlans', '已审批') },
  'html/vip/editinsert': [
    { name: 'waiting', title: '编辑感动计划', params: planIn('touchPlans', '待审批') },
    { name: 'approved', title: '编辑感动计划', params: planIn('touchPlans', '已审批') },
    { name: 'ended', title: '编辑感动计划', params: planIn('touchPlans', '已总结') },
  ],
  'html/vip/insertdetail': { user: 'manager', title: '感动计划详情', params: planIn('touchPlans', '待审批') },
  'html/msg/choose_plan_sp': { user: 'manager', title: '返单计划会员' },
  'html/msg/gd_plan': { user: 'manager', title: '感动计划会员' },
};
