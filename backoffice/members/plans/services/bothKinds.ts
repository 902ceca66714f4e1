/*
 * Handles what return plans and touch plans have in common: the check for an open plan, the
 * closing summary, the deletion and the list of a store's plans. Mostly `n` picks the table, while
 * the two list services each name theirs. Changes go through `planIn`, which refuses a plan that
 * is gone or in the wrong state, and they alter the stored plan or table in place.
 */
import { byId } from '../../../server/lookup';
import { worksFor } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { isBornWithin, listed, memberWithNotices } from '../../list/listing';
import { memberWithout, planIn } from '../plans';
import type { ReturnPlan, TouchPlan } from '../tables/plans';

const plans = 'keloBrelService.service_plan';

/** These services work for both kinds of plans: `n` 0 means return plans, 1 touch plans. */
const isTouch = ({ text }: Ask) => text('n') === '1';

/**
 * Only the id is known here, not `n`, so both tables are searched. An unknown id passes, and
 * `planIn` then refuses it with the message that the plan doesn't exist.
 */
function isPlanFor(caller: Pick<Ask, 'db' | 'user'>, id: string): boolean {
  const plan = byId(caller.db.returnPlans, id) ?? byId(caller.db.touchPlans, id);
  return !plan || worksFor(caller, plan.storeId);
}

/** A refusal means that the member already has an open plan. */
service(`${plans}.VipReturnIssummaryQueryService`, { form: 'invoke', keys: 'vip_id n' }, (ask) => {
  memberWithout(isTouch(ask) ? ask.db.touchPlans : ask.db.returnPlans, ask);
});

service(
  `${plans}.IsSummaryReturnAndTouchUpdateService`,
  {
    form: 'invoke',
    keys: ['plan_id summary summary_name n=0 data{ clothing_id result_analysis }', 'plan_id summary summary_name n=1'],
    whose: { plan_id: isPlanFor },
  },
  (ask) => {
    const { db, user, text } = ask;
    const summary = text('summary').trim();
    if (!summary) throw new Refusal('总结内容不能为空');
    const summed = { state: '已总结', summary, summaryBy: user.name } as const;
    // A touch plan has no analyses of goods, so it is finished here.
    if (isTouch(ask)) return void Object.assign(planIn(db.touchPlans, text('plan_id'), '已审批'), summed);
    // A return plan can be closed without a sale, so the approved state is accepted as well.
    const plan = planIn(db.returnPlans, text('plan_id'), '已审批', '已销售', '已到店');
    const analyses = ask.json('data') as { clothing_id: string; result_analysis: string }[];
    // The analyses are matched by position: for lines A and B the data must be A, B, and the order
    // B, A is refused. All of them are checked before the first is written, so a refusal leaves
    // the plan as it was.
    const isWhole = plan.lines.every(({ skuId }, at) => analyses[at]?.clothing_id === skuId && analyses[at].result_analysis);
    if (!isWhole) throw new Refusal('总结内容或结果分析不能为空');
    plan.lines.forEach((line, at) => (line.analysis = analyses[at]!.result_analysis));
    Object.assign(plan, summed);
  },
);

service(`${plans}.ReturnAndTouchPlanDelService`, { form: 'invoke', keys: 'plan_id n', whose: { plan_id: isPlanFor } }, (ask) => {
  const { db, user, text } = ask;
  function remove<T extends ReturnPlan | TouchPlan>(all: T[]): void {
    // Only a plan still waiting for approval can be deleted, and only by the clerk who made it;
    // working for the same store isn't enough.
    const plan = planIn(all, text('plan_id'), '待审批');
    if (plan.clerkId !== user.id) throw new Refusal('只有创建人可以删除');
    all.splice(all.indexOf(plan), 1);
  }
  if (isTouch(ask)) remove(db.touchPlans);
  else remove(db.returnPlans);
});

/** The plans of a store with their members. Plans that wait for the manager come first. */
function ofStore(ask: Ask, all: (ReturnPlan | TouchPlan)[]) {
  const ids = new Set(ask.stores().map(({ id }) => id));
  const own = all.filter(({ storeId }) => ids.has(storeId));
  const holders = new Set(own.map(({ memberId }) => memberId));
  const members = new Map(
    listed(
      ask.db,
      ask.db.members.filter(({ id, name, mobile, cardNo }) => holders.has(id) && ask.matches(name, mobile, cardNo)),
    ).map((member) => [member.id, member]),
  );
  // A plan stays only if its member passed the search, which also means that the lookup of the
  // member below finds one.
  const found = own.filter(({ memberId }) => members.has(memberId));
  // The first difference is 0 when both or neither are waiting, and then the newer date comes
  // first. `found` is a new array, so the table keeps its order.
  found.sort((a, b) => Number(b.state === '待审批') - Number(a.state === '待审批') || b.date.localeCompare(a.date));
  const { data, total } = ask.page(found);
  return {
    data: data.map(({ id, memberId, state }) => {
      const member = members.get(memberId)!;
      const row = memberWithNotices(ask, member);
      // `Number` drops leading zeros: "1990-05-12" gives 5 and 12, shown as 5月12日生日.
      const [, month, date] = member.birthday.split('-').map(Number);
      const birMsg = isBornWithin(8)(member) ? `${month}月${date}日生日` : '';
      return { ...row, crade_name: row.viptype_name, plan_id: id, msg: state, birMsg };
    }),
    total,
  };
}

service(`${plans}.VipFdDspQueryService`, { form: 'invoke', keys: 'pageindex pagesize depot_id paramName' }, (ask) =>
  ofStore(ask, ask.db.returnPlans),
);
service(`${plans}.VipGDDspQueryService`, { form: 'invoke', keys: 'pageindex pagesize depot_id paramName' }, (ask) =>
  ofStore(ask, ask.db.touchPlans),
);
