import { maySee } from '../../stores/staff';
import type { Bill } from '../../cashier/tables/selling';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import type { Test } from '../list/listing';
import type { Member } from '../tables/members';
import type { ReturnPlan, TouchPlan } from './tables/plans';

type Plan = ReturnPlan | TouchPlan;

const stillOpen = '您还有未总结的计划,不能添加';

export const isOpen = ({ state }: Plan): boolean => state !== '已总结';

/** The plan with this id. It has to be in one of these states, as the page may show an older state. */
export function planIn<T extends Plan>(plans: T[], id: string, ...states: T['state'][]): T {
  const plan = byId(plans, id);
  if (!plan) throw new Refusal('该计划不存在或已删除');
  if (!states.includes(plan.state)) throw new Refusal(`该计划${plan.state}，不能进行此操作`);
  return plan;
}

/** The member for whom a new plan is made. She may not have an open plan of the same kind. */
export function memberWithout(plans: Plan[], { db, text }: Ask): Member {
  const member = byId(db.members, text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  if (plans.some((plan) => plan.memberId === member.id && isOpen(plan))) throw new Refusal(stillOpen);
  return member;
}

/** The user who saves a plan becomes responsible for it, together with the user's store. */
export function saverOf(ask: Ask): { clerkId: string; storeId: string } {
  const storeId = ask.text('department_id', 'plan_department_id');
  // Head office may see all stores, but it isn't a store itself.
  if (!maySee(ask, storeId)) throw new Refusal('只有门店可以制定计划');
  return { clerkId: ask.user.id, storeId };
}

/** Tests whether a member has a plan for which `isMeant` is true. The plans are only read when the test is first used. */
function holding<T extends Plan>(load: () => T[], isMeant: (plan: T) => boolean): Test {
  let ids: Set<string> | undefined;
  return ({ id }) => (ids ??= new Set(load().flatMap((plan) => (isMeant(plan) ? plan.memberId : [])))).has(id);
}

export const withOpenPlan = (load: () => Plan[]): Test => holding(load, isOpen);

export const withPlan = <T extends Plan>(load: () => T[], ...states: T['state'][]): Test =>
  holding(load, ({ state }) => states.includes(state));

/** A member's first sale after the approval of a return plan fulfils the plan. */
export function fulfilPlan(db: Database, bill: Bill): void {
  const isSale = !bill.soldBillId && bill.lines.some(({ quantity }) => quantity > 0);
  if (!bill.memberId || !isSale) return;
  const plan = db.returnPlans.find(({ memberId, state }) => memberId === bill.memberId && state === '已审批');
  // A past sale can be entered later, and be older than the plan.
  if (plan && bill.soldAt.slice(0, 10) >= plan.approvedOn) Object.assign(plan, { state: '已销售', billId: bill.id });
}

export const planOfBill = (db: Database, { id }: Bill): ReturnPlan | undefined =>
  db.returnPlans.find(({ billId }) => billId === id);
