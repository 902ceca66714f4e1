/*
 * Runs the cashier's modules against the data of a fresh backoffice and checks the money, points,
 * stock and credit that sales and returns leave behind. A bill is filled and split by pay type,
 * then paid through deductions, wallet, points or a chosen pay type, and finally settled. Returns
 * and exchanges start from a draft of the settled bill, which is handed to the cashier's current
 * bill. The steps change shared records in place, so the order of calls within a test matters, and
 * many expected figures build on the sale before them.
 */
import { expect, test } from '@playwright/test';
import { createBackoffice } from '../..';
import { sumOf } from '../../distribution/earnings/commissions';
import { handToCashier, newDraft } from '../../orders/returning';
import { credited, figures } from '../../reports/figures';
import type { Ask } from '../../server/service';
import type { Bill } from '../tables/selling';
import { storeClerks } from './clerks';
import { deduct } from './deductions';
import { cashOut, payFromWallet } from './fromMember';
import { addLine, removeLine } from './lines';
import { currentBill } from './open';
import { fitsBill, pay, startPayment } from './payments';
import { splitRefund } from './refund';
import { settle } from './settle';
import { choosePayment, received, splitBill, totals } from './split';

/**
 * Each call builds its own backoffice, so tests don't see each other's bills. The member starts
 * with 5000 points and 300 in the wallet, and most expected balances are counted from there.
 */
function shop() {
  const { db } = createBackoffice();
  const member = Object.assign(
    db.members.find(({ cardNo }) => cardNo)!,
    { points: 5000, walletBalance: 300 },
  );
  // Stands in for a page's request. It answers every text parameter with the bill's id, whichever
  // name is asked for, and has nothing beyond db, user and text, hence the cast.
  const about = ({ id }: Bill) => ({ db, user: db.users[0], text: () => id }) as unknown as Ask;
  // Puts goods on the store's current bill for the mode. As long as that bill isn't settled, a
  // second call adds to the same bill: 500 and then 900 with quantity -1 leave -400 due. Another
  // mode has a bill of its own.
  function billOf(price: number, quantity = 1, mode = 0): Bill {
    const bill = Object.assign(currentBill(db, '101', mode), { memberId: member.id });
    addLine(db, bill, { skuId: db.skus[0]!.id, quantity, price });
    splitBill(db, bill);
    return bill;
  }
  // Hands back the given number of pieces of the sale's first line. The bill is split but not
  // settled, so a test can look at the refund before it calls settle.
  function returnOf(sold: Bill, pieces: number): Bill {
    const [draft, bill] = [newDraft(db, sold, '0'), currentBill(db, '101', 0)];
    draft.lines[0]!.quantity = -pieces;
    handToCashier(db, draft, bill);
    splitRefund(db, bill);
    return bill;
  }
  // Splits again first, because tests change lines, tag prices or points after billOf has made its
  // split. Cash then covers the whole amount due.
  function inCash(bill: Bill): void {
    splitBill(db, bill);
    choosePayment(db, bill, 'CASH', totals(bill).due);
    settle(about(bill));
  }
  return { db, member, about, billOf, returnOf, inCash };
}

/**
 * Makes the split comparable as one object, so that toEqual also fails when a pay type turns up
 * that the test doesn't expect.
 */
const splitOf = ({ payments }: Bill) => Object.fromEntries(payments.map(({ payType, amount }) => [payType, amount]));
const code = '134567890123456789';

test('a store charges what its rounding says, and gives back the same', () => {
  const { db, member, about, billOf, returnOf } = shop();
  // The last case guards against binary fractions: 0.29 * 100 is 28.999999999999996, so plainly
  // cutting off after two decimals would charge 0.28.
  const cases: [way: string, decimals: string, price: number, charged: number][] = [
    ['0', '0', 99.5, 100],
    ['1', '0', 99.6, 99],
    ['2', '1', 99.61, 99.7],
    ['3', '0', 99.6, 99.6],
    ['1', '2', 0.29, 0.29],
  ];
  for (const [way, decimals, price, charged] of cases) {
    // The rows of earlier cases stay in the list, so those of the current case go in front of
    // them.
    db.parameters.unshift({ code: '5012', scopeId: '101', value: way }, { code: '5013', scopeId: '101', value: decimals });
    const charge = (bill: Bill) => {
      const payment = startPayment(about(bill));
      pay(payment, code);
      settle(about(bill));
      return payment.amount;
    };
    const sold = billOf(price);
    // The elements are evaluated from left to right. The sale is settled before its return is
    // drafted, and the points are read last, when the return has taken back what the sale gave.
    expect([charge(sold), charge(returnOf(sold, 1)), member.points]).toEqual([charged, -charged, 5000]);
  }
});

test('a return goes back the ways that the sale was paid, and one that is given up leaves nothing behind', () => {
  const { db, member, about, billOf, returnOf } = shop();
  const card = Object.assign(db.valueCards[0]!, { balance: 100 });
  // The amount of the card starts at 0 and is filled in by deduct, which takes the smaller of the
  // balance and what is left to pay, here 100.
  const sold = Object.assign(billOf(500, 2), { cards: [{ id: card.id, amount: 0 }] });
  deduct(db, sold);
  cashOut(db, sold, 2000, 20);
  payFromWallet(db, sold, 200, member.cardNo.slice(-6));
  choosePayment(db, sold, 'CASH', 680);
  settle(about(sold));

  const back = returnOf(sold, 1);
  // One of two pieces comes back, so each way returns half of its part of 1000: 100 by card, 20 in
  // points, 200 from the wallet and 680 in cash.
  expect(splitOf(back)).toEqual({ CASHCARD: -50, SCORE: -10, VIPPURSE: -100, CASH: -340 });
  settle(about(back));
  // Of the 2000 points spent, 1000 stay spent, and the piece that the customer keeps has earned
  // 500.
  expect([card.balance, member.walletBalance, member.points]).toEqual([50, 200, 5000 - 1000 + 500]);

  // The customer swaps the other piece for something cheaper. The difference must not turn the card or the points into money.
  const [draft, swap] = [newDraft(db, sold, '1'), currentBill(db, '101', 0)];
  draft.lines[0]!.quantity = -1;
  draft.lines.push({ ...draft.lines[0]!, id: 'other', quantity: 1, price: 250 });
  handToCashier(db, draft, swap);
  splitRefund(db, swap);
  // The customer gets 500 - 250 = 250 back, which is half the price of the piece, so each way
  // returns half of what a plain return of it would.
  expect(splitOf(swap)).toEqual({ CASHCARD: -25, SCORE: -5, VIPPURSE: -50, CASH: -170 });
  removeLine(swap, swap.lines[0]!.id);
  // The first removal moves the other line to index 0. Without any line the bill loses its
  // payments too.
  removeLine(swap, swap.lines[0]!.id);

  const givenUp = returnOf(sold, 1);
  removeLine(givenUp, givenUp.lines[0]!.id);
  // The new sale uses the bill that was just emptied. Any refund left on it would show up beside
  // the 80.
  expect(splitOf(billOf(80))).toEqual({ WXPAY: 80 });
});

test('a sale that becomes a refund turns no wallet into money, and the refund stays with the pay type that was chosen', () => {
  const { db, member, billOf } = shop();
  const bill = billOf(500);
  payFromWallet(db, bill, 200, member.cardNo.slice(-6));
  choosePayment(db, bill, 'CASH', 100);
  // The bill now owes the customer 500 - 900 = -400. The wallet's 200 and the cash are gone from
  // the split, and the whole refund falls to one pay type.
  expect(splitOf(billOf(900, -1))).toEqual({ WXPAY: -400 });
  choosePayment(db, bill, 'CASH', -400);
  splitBill(db, bill);
  expect(splitOf(bill)).toEqual({ CASH: -400 });
  // The choice of cash held while the refund stayed at -400. Another line changes it to -300, and
  // the split starts over.
  expect(splitOf(billOf(100))).toEqual({ WXPAY: -300 });
});

test('what comes back piece by piece brings back what was paid, to the cent', () => {
  const { db, member, about, billOf, returnOf } = shop();
  const card = Object.assign(db.valueCards[0]!, { balance: 50 });
  // Half of the sale is paid by stored-value card, the other half from the wallet or in cash.
  for (const way of ['VIPPURSE', 'CASH']) {
    // The second round pays with the same card and wallet, so it relies on the returns of the
    // first having restored both. 33.33 * 3 is 99.99: 50 by card and 49.99 the other way.
    const sold = Object.assign(billOf(33.33, 3), { cards: [{ id: card.id, amount: 0 }] });
    deduct(db, sold);
    if (way === 'CASH') choosePayment(db, sold, way, 49.99);
    else payFromWallet(db, sold, 49.99, member.cardNo.slice(-6));
    settle(about(sold));
    // Each return is settled before the next is drafted, so that the later ones can take account
    // of what has already gone back.
    const given = [1, 1, 1].map((pieces) => settle(about(returnOf(sold, pieces))));
    // Hides the imported sumOf within this loop. It subtracts because refunds are negative, which
    // makes the totals positive.
    const sumOf = (payType: string) => given.reduce((sum, bill) => sum - (splitOf(bill)[payType] ?? 0), 0);
    expect([...new Set(given.flatMap((bill) => Object.keys(splitOf(bill))))].sort()).toEqual(['CASHCARD', way].sort());
    expect([sumOf('CASHCARD'), sumOf(way)]).toEqual([expect.closeTo(50, 5), expect.closeTo(49.99, 5)]);
    expect([card.balance, member.walletBalance]).toEqual([50, 300]);
  }
});

test('a card gets back each cent, into however many pieces its sale is cut', () => {
  const { db, about, billOf, returnOf } = shop();
  // A quarter of 91.14 is 22.785. Rounding each piece alone would give back 91.16 or 91.12, so the
  // returns together have to make up the difference.
  const card = Object.assign(db.valueCards[0]!, { balance: 91.14 });
  const sold = Object.assign(billOf(170.53, 4), { cards: [{ id: card.id, amount: 0 }] });
  deduct(db, sold);
  choosePayment(db, sold, 'CASH', 590.98);
  settle(about(sold));
  for (let pieces = 0; pieces < 4; pieces++) settle(about(returnOf(sold, 1)));
  expect(card.balance).toBe(91.14);
});

test('goods out of an exchange are paid back as they and those before them were paid', () => {
  const { db, member, about, billOf, returnOf } = shop();
  const card = Object.assign(db.valueCards[0]!, { balance: 40 });
  const sold = Object.assign(billOf(100), { cards: [{ id: card.id, amount: 0 }] });
  deduct(db, sold);
  payFromWallet(db, sold, 60, member.cardNo.slice(-6));
  settle(about(sold));

  // The customer adds 100 in cash for something dearer, and returns that too.
  const [draft, swap] = [newDraft(db, sold, '1'), currentBill(db, '101', 0)];
  draft.lines[0]!.quantity = -1;
  draft.lines.push({ ...draft.lines[0]!, id: 'other', quantity: 2, price: 100 });
  handToCashier(db, draft, swap);
  splitBill(db, swap);
  choosePayment(db, swap, 'CASH', 100);
  settle(about(swap));
  const half = returnOf(swap, 1);
  // The two new pieces cost 200: 100 carried over from the first sale, paid with 40 by card and 60
  // from the wallet, and 100 in cash. One piece returns half of each.
  expect(splitOf(half)).toEqual({ CASHCARD: -20, VIPPURSE: -30, CASH: -50 });
  settle(about(half));
  settle(about(returnOf(swap, 1)));
  expect([card.balance, member.walletBalance]).toEqual([40, 300]);
});

test('points that lower the tag price lower what the sale counts for, and a return leaves nothing of it', () => {
  const { db, member, about, billOf, returnOf, inCash } = shop();
  const today = () => figures(db.bills.filter(({ memberId }) => memberId === member.id)).amount;
  const before = today();
  const sold = billOf(30, 3);
  sold.lines[0]!.tagPrice = 40;
  sold.tagPoints = 20;
  inCash(sold);
  // The 20 points lower the tag price from 120 to 100, and the goods sell at 30/40 of it: 75
  // instead of 90. Once settled, the lines carry 25 a piece, so the amount due remains 75 without
  // the points.
  expect([today() - before, received(sold), totals(sold).due]).toEqual([75, 75, 75]);
  for (const left of [50, 25, 0]) {
    settle(about(returnOf(sold, 1)));
    expect(today() - before).toBeCloseTo(left, 5);
  }
});

test('what comes back piece by piece takes the points that its sale has given', () => {
  const { member, about, billOf, returnOf, inCash } = shop();
  const sold = billOf(33.5, 3);
  inCash(sold);
  // The sale of 100.50 gives 100 points. A piece of 33.50 has no whole number of points, so three
  // returns rounded separately could miss the 100.
  expect(member.points).toBe(5100);
  for (let pieces = 0; pieces < 3; pieces++) {
    settle(about(returnOf(sold, 1)));
  }
  expect(member.points).toBe(5000);
});

test('clerks give up what they were credited with for the goods that come back', () => {
  const { db, about, billOf, returnOf, inCash } = shop();
  const [first, second, third] = storeClerks(db, '101').map(({ id }) => id) as [string, string, string];
  // Adds up a clerk's credit over several bills, in which returns count as negative. Rounding can
  // yield -0, which toEqual tells apart from 0, so it is replaced.
  const creditOf = (bills: Bill[]) =>
    [first, second, third].map((id) => Math.round(bills.reduce((sum, bill) => sum + credited(bill, id), 0) * 100) / 100 || 0);

  // Each clerk has sold her own goods, and a part of both clerks' goods comes back at once.
  const sold = billOf(1000, 2);
  addLine(db, sold, { skuId: db.skus[1]!.id, quantity: 1, price: 500, clerkId: second });
  sold.lines[0]!.clerkId = first;
  inCash(sold);
  expect(creditOf([sold])).toEqual([2000, 500, 0]);
  const [both, back] = [newDraft(db, sold, '0'), currentBill(db, '101', 0)];
  for (const line of both.lines) line.quantity = -1;
  handToCashier(db, both, back);
  splitRefund(db, back);
  settle(about(back));
  expect(creditOf([sold, back])).toEqual([1000, 0, 0]);

  // A third clerk swaps the other piece for something dearer, and the customer returns that in the end.
  const [draft, swap] = [newDraft(db, sold, '1'), currentBill(db, '101', 0)];
  draft.lines[0]!.quantity = -1;
  draft.lines.push({ ...draft.lines[0]!, id: 'other', quantity: 1, price: 1300 });
  handToCashier(db, draft, swap);
  // Clerks chosen for the whole bill take precedence over those of its lines, so the third clerk
  // is credited with the difference of 300 only.
  swap.clerkShares = [{ clerkId: third, percent: 100 }];
  inCash(swap);
  expect(creditOf([sold, back, swap])).toEqual([1000, 0, 300]);
  const last = returnOf(swap, 1);
  settle(about(last));
  // The 1300 splits by origin: 1000 for the goods given in exchange, which the first clerk sold,
  // and 300 for the third clerk. That is 76.9231% and 23.0769%.
  expect(creditOf([sold, back, swap, last])).toEqual([0, 0, 0]);
});

test("a distributor's commission follows what comes back of his sale", () => {
  const { db, about, billOf, returnOf, inCash } = shop();
  const { userId } = db.identities.find(({ role, isFrozen }) => role === 'FC' && !isFrozen)!;
  const served = () =>
    sumOf(db.commissions.filter(({ ownerId, role, kind }) => ownerId === userId && role === 'FC' && kind === 'service'));
  const before = served();
  const sold = Object.assign(billOf(100, 3), { distributorId: userId });
  inCash(sold);
  // The commission is 15 on 300, so 5 go with each piece that comes back. The difference from
  // before leaves out commissions that were already there.
  expect(served() - before).toBeCloseTo(15, 5);
  for (const [pieces, left] of [
    [1, 10],
    [2, 0],
  ] as const) {
    settle(about(returnOf(sold, pieces)));
    expect(served() - before).toBeCloseTo(left, 5);
  }
});

test("a wallet that two bills count on takes nobody's money for a bill that could not be submitted", () => {
  const { db, member, about, billOf } = shop();
  const [sale, presale] = [billOf(1000), billOf(1000, 1, 2)];
  // Both bills can note 200 of the 300, since noting an amount takes nothing from the wallet.
  for (const bill of [sale, presale]) payFromWallet(db, bill, 200, member.cardNo.slice(-6));
  const byLink = startPayment(about(presale));
  expect(fitsBill(db, byLink)).toBe(true);

  // Once the rest of the sale is paid, its 200 are held. Only 100 remain for the presale, so even
  // the payment started earlier no longer fits.
  pay(startPayment(about(sale)), code);
  expect(fitsBill(db, byLink)).toBe(false);
  expect(() => startPayment(about(presale))).toThrow('会员钱包余额不足');
  settle(about(sale));
  expect(member.walletBalance).toBe(100);
});

test('points against the tag price belong to the bill that is being paid', () => {
  const { db, member, about, billOf } = shop();
  member.points = 300;
  const [sale, presale] = [billOf(1000), billOf(1000, 1, 2)];
  for (const bill of [sale, presale]) {
    Object.assign(bill, { tagPoints: 300 });
    splitBill(db, bill);
  }
  pay(startPayment(about(sale)), code);
  expect(() => startPayment(about(presale))).toThrow('会员积分不足');
  settle(about(sale));
  // All 300 points went to the sale, so what the member has now is what the sale itself earned.
  expect(member.points).toBe(received(sale));
});

test('points that were spent elsewhere keep no store from closing a bill that is paid', () => {
  const { db, member, about, billOf } = shop();
  const bill = Object.assign(billOf(1000), { tagPoints: 100 });
  splitBill(db, bill);
  pay(startPayment(about(bill)), code);
  // By now the member couldn't cover the bill's 100 points, but the customer has already paid the
  // rest.
  member.points = 0;
  expect(settle(about(bill)).state).toBe('settled');
});

test('a second code for a bill that is paid takes no money, and says so', () => {
  const { about, billOf } = shop();
  const bill = billOf(100);
  pay(startPayment(about(bill)), code);
  expect(() => pay(startPayment(about(bill)), code)).toThrow('订单已支付');
});

test('the last piece is sold once, whichever store was asked for it', () => {
  const { db, about, billOf } = shop();
  const here = billOf(100);
  const skuId = here.lines[0]!.skuId;
  // Leaves one free piece in store 101 and none in any other store.
  for (const shelf of db.stock) if (shelf.skuId === skuId) shelf.free = Number(shelf.storeId === '101');
  const other = db.stores.find(({ id, channelId }) => channelId > 0 && id !== '101')!;
  // The other store sells the piece too, to be sent from this store.
  const there = currentBill(db, other.id, 0);
  addLine(db, there, { skuId, quantity: 1, price: 100 });
  splitBill(db, there);
  pay(startPayment(about(there)), code);
  // Refused first because the other store's paid bill holds the piece, and after settling because
  // the piece is gone.
  expect(() => startPayment(about(here))).toThrow('已售完');
  settle(about(there));
  expect(() => startPayment(about(here))).toThrow('已售完');
});

test('what a customer has handed in leaves the bill with her last goods', () => {
  const { db, billOf } = shop();
  const [card, coupon] = [db.valueCards[0]!, db.coupons[1]!];
  const left = Object.assign(billOf(1000), { cards: [{ id: card.id, amount: 0 }], couponCodes: [coupon.code], tagPoints: 10 });
  deduct(db, left);
  // Checks only these two ways, as the rest of the bill is split over others.
  expect(splitOf(left)).toMatchObject({ COUPON1: 50, CASHCARD: 500 });
  removeLine(left, left.lines[0]!.id);

  const next = billOf(800);
  // Deducting again would bring back any coupon or card still noted on the bill, which the new
  // sale shares with the one given up.
  deduct(db, next);
  expect(splitOf(next)).toEqual({ WXPAY: 800 });
});
