/*
 * Registers the calls that list, show, save and approve touch plans, and two that offer the
 * choices for the form: linkable return plans and staff. A touch plan belongs to one member and
 * links to at least one of her return plans. Insert and update share readPlan, which checks the
 * links, the two clerks and the three stages before the plan is stored or changed. Approval then
 * needs a leader of the plan's store.
 */
import { leadsStore } from '../../../clerks/charge';
import { byId } from '../../../server/lookup';
import { ofMember } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { isOpen, memberWithout, planIn, saverOf } from '../plans';
import type { TouchPlan } from '../tables/plans';

const plans = 'keloBrelService.service_plan';

service(`${plans}.TouchPlanQueryService`, { form: 'invoke', keys: 'vip_id pageindex pagesize' }, ({ db, text, page }) => {
  const found = db.touchPlans.filter(({ memberId }) => memberId === text('vip_id'));
  // An open plan counts as 1 and a closed one as 0, so b - a puts open plans first. When both are
  // equal the difference is 0, and || goes on to the dates, latest first.
  found.sort((a, b) => Number(isOpen(b)) - Number(isOpen(a)) || b.date.localeCompare(a.date));
  const { data, total } = page(found);
  return {
    data: data.map(({ id, date, state, purpose }) => ({ plan_id: id, plan_date: date, msg: state, plan_purpose: purpose })),
    total,
  };
});

/** The member's approved return plans, to which a touch plan can be linked. */
service(`${plans}.ReturnUnExecutePlanIdQueryService`, { form: 'invoke', keys: 'vip_id' }, ({ db, text }) =>
  db.returnPlans
    .filter(({ memberId, state }) => memberId === text('vip_id') && state === '已审批')
    .map(({ id, date, wish }) => ({ plan_id: id, plan_date: date, vip_demand: wish })),
);

service(`${plans}.TochPlanShoppingQueryService`, { form: 'invoke', keys: 'depot_id' }, (ask) => {
  // The set holds the ids of the stores that ask.stores() gives. With no stores the answer is an
  // empty list. Users who are disabled or have left aren't offered.
  const ids = new Set(ask.stores().map(({ id }) => id));
  return ask.db.users
    .filter(({ storeId, enabled, hasLeft }) => ids.has(storeId) && enabled && !hasLeft)
    .map(({ id, name }) => ({ user_id: id, user_name: name }));
});

service(
  `${plans}.TouchPlanDetailQueryService`,
  { form: 'invoke', keys: 'plan_id pageindex=1 pagesize=4', whose: { plan_id: ofMember('touchPlans') } },
  ({ db, text }) => {
    const plan = byId(db.touchPlans, text('plan_id'));
    // Gives an empty name for an unknown user, so the plan can still be shown.
    const nameOf = (id: string) => byId(db.users, id)?.name ?? '';
    // An unknown plan is refused here, whereas the detail call for return plans answers with an
    // empty list.
    if (!plan) throw new Refusal('该计划不存在或已删除');
    // The key paln_supervisor_name has to keep its spelling, since readPlan reads the same key on
    // saving. run_stage isn't stored; it is the position in the list, 0, 1 or 2 for before, during
    // and after the touch.
    const data = {
      plan_id: plan.id,
      plan_date: plan.date,
      plan_runclerk_id: plan.runClerkId,
      plan_runclerk_name: nameOf(plan.runClerkId),
      plan_assistclerk_id: plan.assistClerkId,
      plan_assistclerk_name: nameOf(plan.assistClerkId),
      paln_supervisor_name: plan.supervisor,
      plan_vip_needs: plan.needs,
      plan_purpose: plan.purpose,
      plan_giftbutt: plan.gift,
      create_name: nameOf(plan.clerkId),
      return_plan_id: plan.returnPlanIds,
      summary_remark: plan.summary,
      zlist: plan.stages.map((stage, at) => ({
        p1047_id: stage.id,
        run_stage: at,
        run_date: stage.date,
        run_clerk_work: stage.runWork,
        assist_clerk_work: stage.assistWork,
        supervisor_work: stage.supervisorWork,
        run_remark: stage.remark,
      })),
    };
    return { data, PAGECOUNT: 1 };
  },
);

/**
 * Builds the fields that insert and update have in common. linked holds the return plans that the
 * stored touch plan already has; a new plan has none, so all its links must be approved ones.
 */
function readPlan(ask: Ask, memberId: string, linked: string[] = []) {
  const { db, text, list } = ask;
  const returnPlanIds = list('return_plan_id');
  // A return plan that is linked already may stay linked, even if the member has bought meanwhile.
  const canLink = (id: string) => {
    // An unknown id gives undefined, which never equals the member's id, so it can't be linked.
    // Suppose return plan 740003 has moved on to 已销售: a touch plan that already links to it may
    // keep it, but a new touch plan may not take it.
    const plan = byId(db.returnPlans, id);
    return plan?.memberId === memberId && (plan.state === '已审批' || linked.includes(id));
  };
  // every is true for an empty list, so the length needs its own test.
  if (!returnPlanIds.length || !returnPlanIds.every(canLink)) throw new Refusal('关联的返单计划未审批或已执行');
  const [runClerkId, assistClerkId] = [text('plan_runclerk_id'), text('plan_assistclerk_id')];
  if (!byId(db.users, runClerkId) || !byId(db.users, assistClerkId)) throw new Refusal('执行人员不存在');
  const sent = ask.json('data') as Record<string, string>[];
  // The position gives each stage its meaning, so there must be exactly three, in the order
  // before, during, after. The sent run_stage isn't read.
  if (sent.length !== 3) throw new Refusal('请填写三个阶段的安排');
  // A stage that comes with p1047_id keeps its id when the plan is saved again. One without it, or
  // with an empty one, gets a new id.
  return {
    ...saverOf(ask),
    date: text('plan_date'),
    runClerkId,
    assistClerkId,
    supervisor: text('paln_supervisor_name'),
    needs: text('plan_vip_needs'),
    purpose: text('plan_purpose'),
    gift: text('plan_giftbutt'),
    returnPlanIds,
    stages: sent.map((stage) => ({
      id: stage.p1047_id || db.newId(),
      date: stage.run_date ?? '',
      runWork: stage.run_clerk_work ?? '',
      assistWork: stage.assist_clerk_work ?? '',
      supervisorWork: stage.supervisor_work ?? '',
      remark: stage.run_remark ?? '',
    })),
  };
}

/**
 * Insert and update take the same head keys; update adds plan_id, and p1047_id for each stage.
 */
const headKeys = `vip_id plan_date plan_runclerk_id plan_assistclerk_id paln_supervisor_name plan_vip_needs plan_purpose
  plan_giftbutt create_name plan_department_id return_plan_id`;
/**
 * return_plan_id needs no owner here because canLink compares the member of each linked plan with
 * the member of the touch plan.
 */
const ofHead = {
  plan_runclerk_id: 'person',
  plan_assistclerk_id: 'person',
  plan_department_id: 'store',
  return_plan_id: 'anybody: only plans of the same member are taken',
} as const;
const stageKeys = 'run_date run_clerk_work assist_clerk_work supervisor_work run_remark create_name run_stage';

service(`${plans}.TochPlanInsertService`, { form: 'invoke', keys: `${headKeys} data{ ${stageKeys} }`, whose: ofHead }, (ask) => {
  // The member found here is also handed to readPlan, so the links are tested against the same
  // member that the plan is stored for.
  const { id: memberId } = memberWithout(ask.db.touchPlans, ask);
  const plan: TouchPlan = {
    id: ask.db.newId(),
    memberId,
    state: '待审批',
    ...readPlan(ask, memberId),
    approvedBy: '',
    summary: '',
    summaryBy: '',
  };
  ask.db.touchPlans.push(plan);
});

service(
  `${plans}.TochPlanUpdateService`,
  {
    form: 'invoke',
    keys: `plan_id ${headKeys} data{ ${stageKeys} p1047_id }`,
    whose: { ...ofHead, plan_id: 'touchPlans', p1047_id: 'anybody: it is a stage of the plan' },
  },
  (ask) => {
    const plan = planIn(ask.db.touchPlans, ask.text('plan_id'), '待审批');
    // The member comes from the stored plan, not from the sent vip_id, so saving can't move a plan
    // to another member. The present links are passed on so that they may stay.
    Object.assign(plan, readPlan(ask, plan.memberId, plan.returnPlanIds));
  },
);

service(
  `${plans}.TouchPlanExamineUpdateService`,
  { form: 'invoke', keys: 'plan_id plan_sure_name', whose: { plan_id: 'touchPlans' } },
  (ask) => {
    const plan = planIn(ask.db.touchPlans, ask.text('plan_id'), '待审批');
    if (!leadsStore(ask, plan.storeId)) throw new Refusal('只有店长可以审批');
    // readPlan already refuses to save without a link. This keeps the rule for a plan that got its
    // data in another way.
    if (!plan.returnPlanIds.length) throw new Refusal('暂无关联返单计划不能审批');
    // Unlike a return plan, a touch plan has no field for the day of approval.
    Object.assign(plan, { state: '已审批', approvedBy: ask.user.name });
  },
);
