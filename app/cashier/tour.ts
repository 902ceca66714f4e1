/*
 * Prepares the cashier's bills for a tour and lists the openings of the cart and checkout pages.
 * `filledBill` is the base: `demandingBill` adds to it, and the settlement tour imports it too.
 * The helpers change the records they are given, so an opening has to fill the bill before it
 * reads ids or totals from it.
 */
import { addLine } from '../../backoffice/cashier/bills/lines';
import { currentBill } from '../../backoffice/cashier/bills/open';
import { totals } from '../../backoffice/cashier/bills/split';
import { stockOf } from '../../backoffice/goods/shelves';
import type { Opening, Openings, Records } from '../../tools/tour';

const [sale, presale] = [0, 2];

/** The store's open bill, with two pieces on it. */
export function filledBill(db: Records, mode: number) {
  const bill = currentBill(db, '101', mode);
  // Two different stock records are used if at least two qualify. With one, that record is added
  // twice; with none, the loop throws on reading `skuId`.
  const stocked = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 4);
  for (const { skuId } of [stocked[0], stocked.at(-1)!]) addLine(db, bill, { skuId, quantity: 1 });
  return bill;
}

/** Goods that the store lacks, and that two others could send. */
export const lackingSku = (db: Records) =>
  db.skus.find(({ id }) => stockOf(db, '101', id).free <= 0 && ['102', '108'].every((store) => stockOf(db, store, id).free > 0))!;

/** A bill with all that a store in a mall may ask of it. */
function demandingBill(db: Records, mode: number) {
  const bill = filledBill(db, mode);
  db.parameters.unshift(...['5083', '5141', '5092'].map((code) => ({ code, scopeId: '101', value: '1' })));
  // Sells the first piece at half its tag price, for example 100 instead of 200, so that the price
  // and the tag price differ on this bill.
  Object.assign(bill.lines[0], {
    price: bill.lines[0].tagPrice * 0.5,
    floorId: db.floors[1].id,
    mallActivityId: db.mallActivities[0].id,
  });
  db.members[0].points = 860;
  // Needs at least six coupons in the records, because it takes the first and the sixth.
  const handedIn = { couponCodes: [db.coupons[0].code, db.coupons[5].code], cards: [{ id: db.valueCards[0].id, amount: 0 }] };
  return Object.assign(bill, handedIn, { memberId: db.members[0].id, shiftId: '1', reason: '质量问题', reasonDetail: '起球' });
}

/**
 * The comma expressions run the helper only for its effect on the records and then return the same
 * `params`. "new" leaves the records as they are.
 */
const cart = (title: string, mode: number, params: Record<string, string>): Opening[] => [
  { name: 'filled', title, params: (db) => (filledBill(db, mode), params) },
  { name: 'new', title, params },
  { name: 'demanding', title, params: (db) => (demandingBill(db, mode), params) },
];

/**
 * The keys of the object become the names of the openings, so a further kind of bill needs only
 * one more entry here.
 */
const checkout = (title: string, mode: number): Opening[] =>
  Object.entries({ plain: filledBill, demanding: demandingBill }).map(([name, fill]) => ({
    name,
    title,
    params(db) {
      const bill = fill(db, mode);
      // The totals are read after `fill`, so they include the price that `demandingBill` has
      // changed.
      return { bill_id: bill.id, department_id: '101', ssums: totals(bill).due, jsums: totals(bill).tagged };
    },
  }));

export const openings: Openings = {
  'html/shop/shop_cart_frame': cart('收银', sale, { footer_name: 'shop_cart_footer' }),
  'html/shop/shop_account_cards': checkout('订单信息', sale),
  'html/shop/select_sku_clerk': {
    params(db) {
      const { id, lines } = filledBill(db, sale);
      return { bill_id: id, department_id: '101', bill_type: '18', clothing_id: lines[0].skuId };
    },
  },

  'html/presale/shop_cart_frame': cart('无货预售', presale, {
    footer_name: 'presale_shop_cart_footer',
    rightBtnIcon: 'icon-f311',
    makeup: '2',
  }),
  'html/presale/shop_account_cards': checkout('添加会员', presale),
};
