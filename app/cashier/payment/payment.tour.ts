/*
 * Supplies the payment pages of a tour with a bill that is ready to be paid. The openings call
 * toPay with the tour's records, and it fills a bill, puts its whole due on one way of payment and
 * returns the params the page expects.
 */
import { setPayment, totals } from '../../../backoffice/cashier/bills/split';
import type { Opening, Openings, Records } from '../../../tools/tour';
import { filledBill } from '../tour';

function toPay(db: Records, mode: number, pay_type = 'WXPAY', name = '微信支付') {
  const bill = filledBill(db, mode);
  const { due } = totals(bill);
  setPayment(bill, pay_type, due);
  const paytypes = [{ PAY_TYPE: pay_type, PAY_TYPE_NAME: name, SUMS: due }];
  const payinfo = { BILL_ID: bill.id, BILL_CODE: bill.id, PSUMS: due, mobilePay: pay_type !== 'CASH', paytypes };
  return { bill_id: bill.id, department_id: '101', bill_type: '18', pay_type, payinfo };
}

const byPhone = (title: string, mode: number): Opening[] => [
  { name: 'scan', title, params: (db) => toPay(db, mode) },
  { name: 'link', title, params: (db) => toPay(db, mode), taps: ['链接收款'] },
];

export const openings: Openings = {
  'html/shop/shop_paycode': byPhone('付款', 0),
  'html/shop/shop_paycode_ruvo': { title: '付款', params: (db) => toPay(db, 0, 'CASH', '现金') },
  'html/shop/shop_paycode_vuq': {
    title: '付款',
    // The comma runs unshift first and then returns the params. The parameter is put ahead of
    // those present.
    params: (db) => (db.parameters.unshift({ code: '5152', scopeId: '101', value: '0' }), toPay(db, 0)),
  },
  'html/presale/shop_paycode': byPhone('结算', 2),
};
