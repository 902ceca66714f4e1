/*
 * Answers the calls about stored-value cards on offer: first the plans that run today, then the
 * text or the price list of one plan. Both calls for a single plan go through `planOf`, which
 * refuses an id that no plan has, so they read the plan without checks of their own.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';

const services = 'MiraBrelService.drp.precard';
const whose = { plan_id: 'anybody: all stores sell the same cards' } as const;

// Both days count: a plan is still listed on its `end` day.
service(`${services}.PageQueryPosPlanListService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.cardPlans
    .filter(({ begin, end }) => begin <= day() && day() <= end)
    .map(({ id, title, begin, end }) => ({ PLAN_ID: id, PLAN_NAME: title, BEG_DATE: begin, END_DATE: end })),
);

function planOf({ db, text }: Ask) {
  const plan = byId(db.cardPlans, text('plan_id'));
  if (!plan) throw new Refusal('储值卡方案不存在');
  return plan;
}

service(`${services}.QueryPrecardPlanService`, { form: 'invoke', keys: 'plan_id', whose }, (ask) => ({
  CONTENT: encodeURIComponent(planOf(ask).content),
}));

service(`${services}.PageQueryPlanSubListService`, { form: 'invoke', keys: 'plan_id pageIndex pageSize', whose }, (ask) =>
  ask.page(
    planOf(ask).denominations.map(({ id, amount, price }) => ({
      SUB_ID: id,
      ICCARD_NAME: `${amount}元`,
      ICCARD_AMOUNT: amount,
      ICCARD_PSUMS: price,
    })),
  ),
);
