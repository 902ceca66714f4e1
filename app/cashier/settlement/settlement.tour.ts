/*
 * Supplies the starting records and page parameters with which a tour opens the settlement pages,
 * once for the shop (mode 0) and once for the presale (mode 2). Where `params` is a function, it
 * first changes the records and then returns parameters that point at the changed bill, so the two
 * agree. `filledBill` makes the bill, `memberBill` adds the buyer and the clerks, and most
 * openings build on one of them.
 */
import type { Opening, Openings, Records } from '../../../tools/tour';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { totals } from '../../../backoffice/cashier/bills/split';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { handToCashier, newDraft } from '../../../backoffice/orders/returning';
import { filledBill } from '../tour';

/** The store's open bill of a member with points and a wallet, which two clerks share. */
function memberBill(db: Records, mode: number) {
  const bill = filledBill(db, mode);
  // The `!` relies on the records holding such a member; without one the next line throws. More
  // than 5000 points also cover the `EX_SCORE` that `points` passes on.
  const member = db.members.find(({ storeId, cardNo, points }) => storeId === '101' && cardNo && points > 5000)!;
  // Keeps a balance that is already there; only 0 or a missing one becomes 380.
  member.walletBalance ||= 380;
  bill.memberId = member.id;
  bill.clerkShares = [
    { clerkId: '3001', percent: 66.6667 },
    { clerkId: '3002', percent: 33.3333 },
  ];
  return { bill, member, ofBill: { bill_id: bill.id, depot_id: '101' } };
}

/** Takes back a sale that was paid with points, from the wallet and in cash. */
function returnBill(db: Records): Bill {
  const { bill: sold } = memberBill(db, 0);
  // Cash covers what the other two leave, so the payments add up to the amount due: 500 gives 20 +
  // 100 + 380. A bill below 120 would get negative cash.
  const payments = Object.entries({ SCORE: 20, VIPPURSE: 100, CASH: totals(sold).due - 120 });
  // The sale loses its open state before `currentBill` is asked for the open bill that takes the
  // return.
  Object.assign(sold, { state: 'settled', payments: payments.map(([payType, amount]) => ({ payType, amount })) });
  const bill = currentBill(db, '101', 0);
  handToCashier(db, newDraft(db, sold, '2'), bill);
  return bill;
}

const settlement = (name: string, fill: (db: Records) => Bill): Opening => ({
  name,
  title: '结算',
  params(db) {
    const { id } = fill(db);
    return { bill_id: id, department_id: '101', payinfo: { BILL_CODE: id, _5012_: '0', _5013_: '2' } };
  },
});

const wallet = (mode: number, verification: string): Opening => ({
  name: `verification-${verification}`,
  params(db) {
    const { bill, member, ofBill } = memberBill(db, mode);
    // Put in front, so that a search from the start meets this value before an older one of the
    // same code.
    db.parameters.unshift({ code: '5157', scopeId: '101', value: verification });
    const payinfo = { VIPPURSESUMS: 0, _d_pay_type: 'WXPAY', _pays_: { WXPAY: totals(bill).due }, _5012_: '0', _5013_: '2' };
    return {
      ...ofBill,
      payinfo,
      vip_info: { VIP_PURSE: member.walletBalance, CARD_ID: member.cardNo, VIP_MOBILE: member.mobile },
    };
  },
});

const points = (mode: number, name: string, tap: string): Opening => ({
  name,
  taps: [tap],
  params(db) {
    const { member, ofBill } = memberBill(db, mode);
    // The figures fit together: 5000 points at a ratio of 100 make 50. The text message page below
    // uses the same rate, 2000 for 20.
    const rule = { PERCENT: 20, START_SCORE: 100, RATIO: 100, MULTIPLE: 0, EX_SUMS: 50, EX_SCORE: 5000 };
    return { ...ofBill, info: { VIP_ID: member.id, VIPCARD_ID: member.cardNo, VIP_SCORE: member.points, ...rule } };
  },
});

/**
 * Mode 0 is falsy and so gets the return as well; mode 2 gets the sale only.
 */
const pagesOf = (folder: string, mode: number): Openings => ({
  [`html/${folder}/shop_account`]: [
    settlement('sale', (db) => memberBill(db, mode).bill),
    ...(mode ? [] : [settlement('return', returnBill)]),
  ],
  [`html/${folder}/shop_account_details`]: {
    title: '商品明细',
    params: (db) => ({ bill_id: filledBill(db, mode).id, department_id: '101' }),
  },
  [`html/${folder}/choose_clerks`]: { title: '选择营业员', params: { department_id: '101', clerks: '3001' } },
  [`html/${folder}/vip_purse_pay`]: [wallet(mode, '1'), wallet(mode, '2')],
  [`html/${folder}/vip_score_exchange`]: [points(mode, 'ratio', '按比例'), points(mode, 'scheme', '按方案')],
  [`html/${folder}/vip_score_exchange_sms`]: {
    params(db) {
      const { member, ofBill } = memberBill(db, mode);
      db.smsCodes.set(member.mobile, '1234');
      return { ...ofBill, vip_id: member.id, vip_mobile: member.mobile, exsums: 20, exscore: 2000 };
    },
  },
});

export const openings: Openings = { ...pagesOf('shop', 0), ...pagesOf('presale', 2) };
