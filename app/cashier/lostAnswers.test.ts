/*
 * Sells through the whole checkout while the first answer of every listed service gets lost, and
 * checks that the repeated requests leave no double effect. Each road runs as its own test: it
 * prepares a bill and a member, notes sales and stock, lets the patient clerk finish the sale and
 * compares the figures afterwards.
 */
import { stockOf } from '../../backoffice/goods/shelves';
import { expect, test } from '../../tools/testing';
import { checkout, goods, members, openBill, PatientClerk, payments, type Wish } from './fixture';

/** All services on the way that change the bill, take money or make the sale. */
const changes = [
  'B501',
  `${payments}Pay`,
  ...[
    'CheckOutUpdateLock',
    'CheckOutSaveChooseClerk',
    'CheckOutUpdateVip',
    'CaclRetailTmp',
    'CheckOutSavePayType',
    'PresaleSavePayType',
    'CheckOutUpdateIsAppPay',
    'MiraBillsSubmitCheckOut',
    'PresaleSubmit',
  ].map((name) => `${checkout}.${name}`),
];

/**
 * The sign of `pieces` makes a road a sale or a return, and `payType` is what the bill must end up
 * with.
 */
const roads: [name: string, wish: Wish, pieces: number, payType: string][] = [
  ['a sale for cash', { way: '现金' }, 1, 'CASH'],
  ['a presale that is paid by phone', { isPresale: true, way: '支付宝' }, 1, 'ALIPAY'],
  ['a return', {}, -1, 'WXPAY'],
];

for (const [name, wish, pieces, payType] of roads) {
  test(`${name} is made once, though the first answer to each change is lost`, async ({ phone }) => {
    test.setTimeout(120_000);
    const { db } = phone.backoffice;
    const [sku, member] = [goods(phone)[0]!, members(phone)[0]!];
    member.points = 5000;
    const bill = openBill(phone, Number(pieces < 0), wish.isPresale ? 2 : 0);
    if (pieces < 0)
      Object.assign(bill, { type: 3, memberId: member.id, lines: [{ ...bill.lines[0], quantity: -1, isReturn: true }] });
    const sales = () => db.bills.filter(({ state }) => state === 'settled').length;
    const before = { sales: sales(), ...stockOf(db, '101', sku.id) };
    for (const service of changes) {
      // Each service has its own list with one loss: the first call takes it, and later calls get
      // undefined, so they are answered.
      const losses = ['answer' as const];
      phone.lose(service, () => losses.shift());
    }

    await new PatientClerk(phone, { ...wish, code: sku.barcode, member: member.mobile }).sell();

    const amount = sku.price * pieces;
    expect(bill).toMatchObject({ state: 'settled', lines: [{ quantity: pieces }], payments: [{ payType, amount }] });
    expect(sales()).toBe(before.sales + 1);
    // A return of -1 raises the stock by one; a presale leaves it unchanged.
    expect(stockOf(db, '101', sku.id).onHand).toBe(before.onHand - (wish.isPresale ? 0 : pieces));
    // `Math.floor` rounds a negative amount away from zero: a return of 99.5 costs 100 points.
    expect(member.points).toBe(5000 + Math.floor(amount));
    // The customer is asked for his money once.
    expect(phone.requests(`${payments}Pay`)).toHaveLength(Number(payType !== 'CASH'));
  });
}
