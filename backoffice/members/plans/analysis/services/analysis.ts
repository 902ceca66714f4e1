/*
 * Compares return plans with the bills that fulfilled them, once as totals for each clerk and once
 * as a row for each plan. `plansOf` collects the store's plans and has `resultOf` join each one to
 * its bill and to the goods that came back. The services filter these results, and `sums` turns a
 * group of them, or a single one, into totals and rates. A plan without a bill stays in the
 * results and counts with no achieved goods.
 */
import { storeSeen } from '../../../../stores/staff';
import type { BillLine } from '../../../../cashier/tables/selling';
import { figures, round } from '../../../../reports/figures';
import type { Database } from '../../../../server/database';
import { byId, groupBy } from '../../../../server/lookup';
import { type Ask, service } from '../../../../server/service';
import type { ReturnPlan } from '../../tables/plans';

/**
 * The total is rounded, not each addend, which removes the small errors of adding decimal
 * fractions.
 */
const sum = <T>(rows: T[], value: (row: T) => number) => round(rows.reduce((all, row) => all + value(row), 0));
/**
 * A plan with nothing planned gives 0 instead of a division by zero. 150 of 200 gives 75.
 */
const percent = (part: number, of: number) => (of ? round((part * 100) / of) : 0);

/** The figures of a return plan: the planned goods, what the member bought, the planned goods among that, and what came back. */
function resultOf(db: Database, plan: ReturnPlan, returns: Map<string, BillLine[]>) {
  const bill = byId(db.bills, plan.billId);
  const planned = new Set(plan.lines.map(({ skuId }) => skuId));
  const bought = bill?.lines.filter(({ skuId }) => planned.has(skuId)) ?? [];
  // `figures` takes bills, not lines, so the chosen lines are put into a copy of the bill. The
  // bill itself stays unchanged. Lines of later returns are wrapped in the same way, though they
  // stand on other bills.
  const ofLines = (lines: BillLine[]) => figures(bill ? [{ ...bill, lines }] : []);
  return { plan, bill, achieved: ofLines(bought), returned: ofLines(bought.flatMap(({ id }) => returns.get(id) ?? [])) };
}

/** The return plans of the store, with their results. */
function plansOf(ask: Ask) {
  const { db } = ask;
  const store = storeSeen(ask);
  const settled = db.bills.filter(({ storeId, state }) => storeId === store?.id && state === 'settled');
  // A line with a `soldLineId` brings back goods from that earlier line. Grouping them once by
  // that id lets `resultOf` look up the returns of each bought line without searching the bills
  // again for each plan. Only settled bills of this store are read, so goods brought back
  // elsewhere don't appear.
  const returns = groupBy(
    settled.flatMap(({ lines }) => lines.filter(({ soldLineId }) => soldLineId)),
    ({ soldLineId }) => soldLineId!,
  );
  return db.returnPlans.filter(({ storeId }) => storeId === store?.id).map((plan) => resultOf(db, plan, returns));
}

type Result = ReturnType<typeof resultOf>;

/**
 * The rates come from the totals and aren't averages of the plans' own rates. With one plan
 * achieving 100 of 100 and another 0 of 300, the rate is 100 of 400, so 25 and not 50.
 */
function sums(results: Result[]) {
  const planSums = sum(results, ({ plan }) => sum(plan.lines, ({ amount }) => amount));
  const planNums = sum(results, ({ plan }) => sum(plan.lines, ({ pieces }) => pieces));
  const targetSums = sum(results, ({ plan }) => plan.targetAmount);
  const targetNums = sum(results, ({ plan }) => plan.targetPieces);
  const achievedSums = sum(results, ({ achieved }) => achieved.amount);
  const achievedNums = sum(results, ({ achieved }) => achieved.items);
  return {
    PLAN_SUMS: planSums,
    PLAN_NUMS: planNums,
    PT_SUMS: targetSums,
    PT_NUMS: targetNums,
    ACHIEVE_SUMS: achievedSums,
    ACHIEVE_NUMS: achievedNums,
    TARGET_WCL: percent(achievedSums, planSums),
    JZ_WCL: percent(achievedSums, targetSums),
    PLAN_NUM_WCL: percent(achievedNums, planNums),
    TARGET_NUMS_WCL: percent(achievedNums, targetNums),
  };
}

/** One row for each clerk who has made plans. */
service(
  'keloBrelService.service_plan.FdAnalysisQueryService',
  {
    form: 'invoke',
    keys: 'pageindex pagesize user_id depot_id type start_time end_time must_sale',
    period: ['start_time', 'end_time'],
  },
  (ask) => {
    const mustSell = ask.text('must_sale') === '1';
    // `must_sale` "1" keeps only plans that have led to a bill. Otherwise plans without one also
    // count and lower the clerk's rates.
    const results = plansOf(ask).filter(({ plan, bill }) => ask.during(plan.date) && (!mustSell || bill));
    const clerks = groupBy(results, ({ plan }) => plan.clerkId);
    // Paging comes after the grouping, so a page counts clerks and not plans.
    return ask.page([...clerks].map(([id, own]) => ({ CLERK_NAME: byId(ask.db.users, id)!.name, ...sums(own) })));
  },
);

service(
  'Vek.Q71.API.dll/Vek.Q71.API/Q71_Output_SinglePlanaAnalysed',
  {
    form: 'invoke',
    keys: 'department_id pageIndex pageSize search_name billset_begdate? billset_enddate? begdate? enddate?',
    search: 'search_name',
  },
  (ask) => {
    const { db, text } = ask;
    // `begin` and `end` are names of parameters, not dates. An empty begin switches the condition
    // off, whatever the end says. Once a begin is given, a plan without a bill fails the test on
    // the bill's day.
    const isBetween = (day: string | undefined, begin: string, end: string) =>
      !text(begin) || (day !== undefined && day >= text(begin) && day <= text(end));
    const found = plansOf(ask).filter(({ plan, bill }) => {
      const member = byId(db.members, plan.memberId)!;
      return (
        ask.matches(member.name, member.cardNo, plan.id, byId(db.users, plan.clerkId)!.name) &&
        isBetween(bill?.soldAt.slice(0, 10), 'billset_begdate', 'billset_enddate') &&
        isBetween(plan.date, 'begdate', 'enddate')
      );
    });
    return ask.page(
      found.map((result) => rowOf(db, result)),
      0,
    );
  },
);

/**
 * The `BILL_` figures cover the whole bill, while `JSUMS` and `PLAN_RATE` cover only the planned
 * goods on it. Returned amounts and pieces are sent without a sign.
 */
function rowOf(db: Database, result: Result) {
  const { plan, bill, achieved, returned } = result;
  const member = byId(db.members, plan.memberId)!;
  const spent = figures(bill ? [bill] : []);
  return {
    DEPT_ID: plan.storeId,
    DEPT_NAME: byId(db.stores, plan.storeId)!.name,
    CLERK_NAME: byId(db.users, plan.clerkId)!.name,
    VIP_NAME: member.name,
    CARD_ID: member.cardNo,
    PLAN_ID: plan.id,
    BILL_CZID: plan.billId,
    BILL_JSUM: spent.tagAmount,
    BILL_SSUM: spent.amount,
    BILL_NUM: spent.items,
    BILL_RATE: spent.avgRate,
    JSUMS: achieved.tagAmount,
    PLAN_RATE: achieved.avgRate,
    TH_SSUMS: Math.abs(returned.amount),
    TH_NUMS: Math.abs(returned.items),
    MOVING_PLAN_ID: db.touchPlans.find(({ returnPlanIds }) => returnPlanIds.includes(plan.id))?.id ?? '',
    ...sums([result]),
  };
}
