/*
 * Answers calls about the achievements of one clerk in one store, for a day or for the month
 * around it. Each call first turns its keys into a scope, which checks the access to the store,
 * and then hands this scope to the shared functions for targets, ranks and sales. Only the store's
 * own bills are read here, so purchases through other channels don't count.
 */
import { userInCharge } from '../../../clerks/charge';
import { byId } from '../../../server/lookup';
import { type Ask, service } from '../../../server/service';
import { completion } from '../../../tasks/tables/targets';
import { storeOfSales } from '../../access';
import { credited, round } from '../../figures';
import { monthOf, yearOf } from '../asked';
import { placeOf, rankClerks, salesByDay, salesIn, type Scope } from '../sales';

const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const takes = { form: 'invoke', keys: 'clerk_id plan_date department_id' } as const;

/** The sales of a clerk in the store on the asked day. */
function scopeOf(ask: Ask): Scope {
  const { id } = userInCharge(ask, ask.text('clerk_id'));
  const date = ask.text('plan_date');
  return { storeId: storeOfSales(ask).id, clerkId: id, begin: date, end: date };
}

/**
 * The month's `begin` and `end` have to be spread last to replace those of the day: 2025-02-14
 * becomes 2025-02-01 to 2025-02-28.
 */
const monthScope = (ask: Ask): Scope => ({ ...scopeOf(ask), ...monthOf(ask.text('plan_date')) });

function targetRow({ db }: Ask, { storeId, clerkId, begin, end }: Scope) {
  const { target, sold } = completion(db, storeId, clerkId, begin, end);
  return { TARGET: target, COMPLETE: sold };
}

/**
 * `RANK` is 0 for a clerk whose amount isn't above 0, even if she appears in the rank list with a
 * negative amount.
 */
const placeRow = ({ db }: Ask, scope: Scope) => ({
  RANK: placeOf(db, scope, db.bills),
  COMPLETE_RATE: completion(db, scope.storeId, scope.clerkId, scope.begin, scope.end).percent,
});

service(`${procedures}/Mobile_Output_Month_MyAchievementTop`, takes, (ask) => {
  const scope = monthScope(ask);
  return {
    YEAR: targetRow(ask, { ...scope, ...yearOf(scope.begin) }),
    MONTH: targetRow(ask, scope),
    RANK: placeRow(ask, scope),
  };
});

service(`${procedures}/Mobile_Output_Day_MyAchievementTop`, takes, (ask) => {
  const scope = scopeOf(ask);
  return { DAY: targetRow(ask, scope), MONTH: targetRow(ask, monthScope(ask)), RANK: placeRow(ask, scope) };
});

// Clerks with an amount of exactly 0 are left out; those with more returns than sales stay, at the
// end.
service(`${procedures}/Mobile_Output_Month_SalesRankList`, takes, (ask) => {
  const scope = monthScope(ask);
  return rankClerks(ask.db, scope, ask.db.bills)
    .filter(({ amount }) => amount !== 0)
    .map(({ id, name, amount }) => ({
      CLERK_NAME: name,
      BILL_SSUM: amount,
      IS_SELECTED: id === scope.clerkId ? 1 : 0,
    }));
});

service(`${procedures}/Mobile_Output_Month_AchievementCompleteList`, takes, (ask) =>
  salesByDay(ask.db, monthScope(ask), ask.db.bills).map(({ date, amount, items, percent }) => ({
    PLAN_DATE: date,
    BILL_NUM: items,
    COMPLETE: amount,
    COMPLETE_RATE: percent,
  })),
);

service(`${procedures}/Mobile_Output_Day_MySalesSkuDetail`, takes, (ask) => {
  const { db } = ask;
  const scope = scopeOf(ask);
  return salesIn(scope, db.bills).flatMap((bill) => {
    // `salesIn` has only let through bills with a share for this clerk, so one is found as long as
    // `clerkId` isn't empty.
    const share = bill.clerkShares.find(({ clerkId }) => clerkId === scope.clerkId)!.percent;
    return bill.lines.map((line) => {
      const sku = byId(db.skus, line.skuId)!;
      const styleColor = byId(db.styleColors, sku.styleColorId)!;
      // A copy of the bill with just this line lets `credited` work out the line's amount, first
      // in full and then for the clerk. Two pieces at 150 with a share of 40 percent give 300 and
      // 120. Gifts give 0.
      const sold = { ...bill, lines: [line] };
      return {
        CLOTHING_IMG: styleColor.picture,
        BILL_ID: bill.code,
        IS_VIPSALE: bill.memberId ? '会员' : '非会员',
        STYLE_ID: sku.styleId,
        STYLE_NAME: byId(db.styles, sku.styleId)!.name,
        COLOR_NAME: byId(db.colors, styleColor.colorId)!.name,
        SIZE_NAME: byId(db.sizes, sku.sizeId)!.name,
        BILLSUB_XPRICE: line.tagPrice,
        BILLSUB_SPRICE: line.isGift ? 0 : round(line.price),
        BILLSUB_NUMS: line.quantity,
        BILLSUB_SSUM: round(credited(sold)),
        SALE_PERCENT: share,
        MY_SSUM: round(credited(sold, scope.clerkId)),
        STYCOLVER_ID: styleColor.id,
        STYLEVER_ID: styleColor.versionId,
      };
    });
  });
});
