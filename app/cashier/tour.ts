import { addLine } from '../../backoffice/cashier/bills/lines';
import { currentBill } from '../../backoffice/cashier/bills/open';
import { setPayment, totals } from '../../backoffice/cashier/bills/split';
import type { Opening, Openings, Records } from '../../tools/tour';

const [sale, presale] = [0, 2];

/** The store's open bill, with two pieces on it. */
function filledBill(db: Records, mode: number) {
  const bill = currentBill(db, '101', mode);
  const stocked = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 4);
  for (const { skuId } of [stocked[0], stocked.at(-1)!]) addLine(db, bill, { skuId, quantity: 1 });
  return bill;
}

const cart = (title: string, mode: number, params: Record<string, string>): Opening[] => [
  { name: 'filled', title, params: (db) => (filledBill(db, mode), params) },
  { name: 'new', title, params },
];

const checkout = (title: string, mode: number): Opening => ({
  title,
  params(db) {
    const bill = filledBill(db, mode);
    return { bill_id: bill.id, department_id: '101', ssums: totals(bill).due };
  },
});

function toPay(db: Records, mode: number) {
  const bill = filledBill(db, mode);
  const { due } = totals(bill);
  setPayment(bill, 'WXPAY', due);
  const paytypes = [{ PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信支付', SUMS: due }];
  const payinfo = { BILL_ID: bill.id, BILL_CODE: bill.id, PSUMS: due, mobilePay: true, paytypes };
  return { bill_id: bill.id, department_id: '101', bill_type: '18', pay_type: 'WXPAY', payinfo };
}

const settlement = (mode: number): Opening => ({
  title: '结算',
  params(db) {
    const { id } = filledBill(db, mode);
    return { bill_id: id, department_id: '101', payinfo: { BILL_CODE: id, _5012_: '0', _5013_: '2' } };
  },
});

export const openings: Openings = {
  'html/shop/shop_cart_frame': cart('收银', sale, { footer_name: 'shop_cart_footer' }),
  'html/shop/shop_account_cards': checkout('订单信息', sale),
  'html/shop/shop_account': settlement(sale),
  'html/shop/shop_paycode': { title: '付款', params: (db) => toPay(db, sale) },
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
  'html/presale/shop_account': settlement(presale),
  'html/presale/shop_paycode': { title: '结算', params: (db) => toPay(db, presale) },
};
