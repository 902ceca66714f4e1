/*
 * Registers the calls that list, show, save and approve return plans. A save runs through
 * readPlan, which turns each sent piece of goods into a plan line with readLine, and both refuse
 * bad input before a stored plan is touched. A new plan starts as 待审批, and approval moves it to
 * 已审批, the state in which a touch plan can first link to it.
 */
import { leadsStore } from '../../../clerks/charge';
import { skuRow } from '../../../goods/rows';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { ofMember } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { isOpen, memberWithout, planIn, saverOf } from '../plans';
import type { PlanLine, ReturnPlan } from '../tables/plans';

const plans = 'keloBrelService.service_plan';

service(
  `${plans}.ReturnPlanClothingImgQueryService`,
  { form: 'invoke', keys: 'vip_id pageindex pagesize' },
  ({ db, text, page }) => {
    // filter makes a new array, so the sort below, which works in place, doesn't reorder the table
    // itself.
    const found = db.returnPlans.filter(({ memberId }) => memberId === text('vip_id'));
    // The open plan comes first, then the latest one.
    found.sort((a, b) => Number(isOpen(b)) - Number(isOpen(a)) || b.date.localeCompare(a.date));
    // Paging has to follow the sorting. Otherwise the open plan could end up on a later page.
    const { data, total } = page(found);
    // Goes from the SKU to its style colour, which holds the picture. Both lookups are asserted,
    // so they rely on stored lines naming known goods; readLine checks the SKU when a plan is
    // saved.
    const pictureOf = (skuId: string) => byId(db.styleColors, byId(db.skus, skuId)!.styleColorId)!.picture;
    return {
      data: data.map(({ id, date, state, lines }) => ({
        plan_id: id,
        plan_date: date,
        msg: state,
        listimg: lines.map(({ skuId }) => ({ clothing_img: pictureOf(skuId) })),
      })),
      total,
    };
  },
);

/**
 * The goods' own columns are spread first, so a plan column with the same name would win.
 * plansub_sprice is the amount for all pieces of the line, not the price of one.
 */
const lineRow = ({ db, user }: Ask, line: PlanLine) => ({
  ...skuRow(db, byId(db.skus, line.skuId)!, user),
  plansub_nums: line.pieces,
  plansub_rate: line.rate,
  plansub_sprice: line.amount,
  plansub_top: line.top,
  main_buy: line.reason,
  plansub_remark: line.remark,
  vip_problem: line.problem,
  problem_response: line.response,
  result_analysis: line.analysis,
});

// The call comes in two forms, with and without paging keys, and the form decides the shape of the
// answer at the end.
service(
  `${plans}.ReturnPlanDetailQueryService`,
  { form: 'invoke', keys: ['plan_id', 'plan_id pageindex=1 pagesize=4'], whose: { plan_id: ofMember('returnPlans') } },
  (ask) => {
    const plan = byId(ask.db.returnPlans, ask.text('plan_id'));
    // An unknown plan gives an empty list here, not a refusal.
    const found = plan
      ? [
          {
            plan_id: plan.id,
            vip_id: plan.memberId,
            create_name: byId(ask.db.users, plan.clerkId)?.name ?? '',
            reorder_date: plan.date,
            vip_demand: plan.wish,
            supervisor: plan.supervisor,
            plan_target_nums: plan.targetPieces,
            plan_target_sums: plan.targetAmount,
            summary: plan.summary,
            listdetail: plan.lines.map((line) => lineRow(ask, line)),
          },
        ]
      : [];
    // Callers that send pagesize get an object whose PAGECOUNT is 1 or 0. The others get the bare
    // list.
    return ask.text('pagesize') ? { data: found, PAGECOUNT: found.length } : found;
  },
);

function readLine({ db }: Ask, sent: Record<string, string>): PlanLine {
  const sku = byId(db.skus, sent.clothing_id ?? '');
  // The numbers arrive as text. A missing one becomes NaN, which fails the range check below.
  const [pieces, rate, amount] = [sent.plansub_nums, sent.plansub_rate, sent.plansub_sprice].map(Number) as [
    number,
    number,
    number,
  ];
  if (!sku) throw new Refusal('商品不存在');
  // The condition is written positively and then negated, because each comparison with NaN is
  // false and so leads to the refusal. A rate is a part of the price: 0.85 passes, while 8.5 or 85
  // is refused. Zero pieces are allowed.
  if (!(Number.isInteger(pieces) && pieces >= 0 && rate >= 0 && rate <= 1 && amount >= 0))
    throw new Refusal('商品数量或折扣有误');
  // The analysis starts empty on each save. It is written when a plan is summed up, which comes
  // after the state in which plans are saved here.
  return {
    skuId: sku.id,
    pieces,
    rate,
    amount,
    top: sent.plansub_top ?? '',
    reason: sent.main_buy ?? '',
    remark: sent.plansub_remark ?? '',
    problem: sent.vip_problem ?? '',
    response: sent.problem_response ?? '',
    analysis: '',
  };
}

/**
 * Returns just the fields that a save may replace. The id, the member, the state and the approval
 * are left out, so Object.assign keeps them when a plan is saved again. saverOf supplies the store
 * and the clerk.
 */
function readPlan(ask: Ask) {
  const { text, number } = ask;
  const [date, wish, supervisor] = [text('plan_date'), text('vip_demand'), text('supervisor')];
  // The padded form matters because the lists compare dates as text: 2024-9-5 would sort after
  // 2024-10-01.
  if (!/^\d{4}-\d\d-\d\d$/.test(date) || !wish || !supervisor) throw new Refusal('计划信息不完整');
  return {
    ...saverOf(ask),
    date,
    wish,
    supervisor,
    targetPieces: number('plan_target_nums'),
    targetAmount: number('plan_target_sums'),
    lines: (ask.json('data') as Record<string, string>[]).map((sent) => readLine(ask, sent)),
  };
}

/**
 * readLine finds the goods by clothing_id alone and doesn't read stylever_id.
 */
const lineKeys = `clothing_id plansub_nums plansub_rate plansub_remark plansub_sprice plansub_top problem_response vip_problem
  stylever_id main_buy`;

/** With `plan_id` the plan is saved again, without it a new plan is made. */
service(
  `${plans}.ReturnPlanClothingInsertService`,
  {
    form: 'invoke',
    keys: `plan_id? vip_id plan_date vip_demand supervisor plan_target_nums plan_target_sums department_id cherk_id create_name
      data{ ${lineKeys} }`,
    whose: { plan_id: 'returnPlans', cherk_id: 'person' },
  },
  (ask) => {
    const { db, text } = ask;
    // Both arguments are evaluated before Object.assign copies anything, so a refusal in readPlan
    // leaves the stored plan as it was.
    if (text('plan_id')) return void Object.assign(planIn(db.returnPlans, text('plan_id'), '待审批'), readPlan(ask));
    // The plan is pushed after this object is complete, so a refusal while it is being built
    // stores nothing. The two approval fields stay empty until the approval call below fills them.
    const plan: ReturnPlan = {
      id: db.newId(),
      memberId: memberWithout(db.returnPlans, ask).id,
      state: '待审批',
      ...readPlan(ask),
      approvedOn: '',
      approvedBy: '',
      billId: '',
      summary: '',
      summaryBy: '',
    };
    db.returnPlans.push(plan);
  },
);

service(
  `${plans}.ReturnIsXamineUpdateService`,
  { form: 'invoke', keys: 'plan_id plan_sure_name', whose: { plan_id: 'returnPlans' } },
  (ask) => {
    const plan = planIn(ask.db.returnPlans, ask.text('plan_id'), '待审批');
    // The store comes from the plan, not from the call, so leading some other store doesn't help.
    if (!leadsStore(ask, plan.storeId)) throw new Refusal('只有店长可以审批');
    // The recorded name is that of the calling user; the sent plan_sure_name isn't read.
    Object.assign(plan, { state: '已审批', approvedBy: ask.user.name, approvedOn: day() });
  },
);
