/*
 * Sells through the pages and compares the values of the requests that reach the back office, for
 * a sale and for a presale, and then checks how shared sales of a SKU survive the choice of
 * clerks. Whole requests are mostly compared with toEqual, so an extra key fails as well as a
 * wrong value.
 */
import { expect, test } from '../../tools/testing';
import { checkout, goods, members, openBill, PatientClerk, payments } from './fixture';

// The back office checks the keys of each request. This test checks the values, and the keys that only one kind of sale sends.
for (const isPresale of [false, true]) {
  test(`a ${isPresale ? 'presale' : 'sale'} tells the server its bill, its store and its amount`, async ({ phone }) => {
    test.setTimeout(120_000);
    const { barcode, price } = goods(phone)[0]!;
    const { id: bill_id } = openBill(phone, 0, isPresale ? 2 : 0);
    await new PatientClerk(phone, { isPresale, code: barcode, member: members(phone)[0]!.mobile, way: '支付宝' }).sell();

    const ofBill = { bill_id, depot_id: '101' };
    // Picks the service name by kind of sale. With one argument both kinds share it.
    const sent = (sale: string, presale = sale) => phone.requests(`${checkout}.${isPresale ? presale : sale}`);
    expect(phone.requests('B73X')).toEqual([{ depot_id: '101', end: '999', ...(isPresale ? {} : { start: '0' }) }]);
    expect(sent('CheckOutSaveChooseClerk')).toEqual([
      { ...ofBill, bill_type: '18', bill_makeup: 0, clerk_list: '[{"clerk_id":"3001","sale_percent":100}]' },
    ]);
    // The types count too: the one check sends its number as a string, the other as a number, and
    // a presale swaps the order.
    expect(sent('CheckOutCheckInfo').map(({ checktype }) => checktype)).toEqual(isPresale ? ['2', 0] : ['0', 2]);
    expect(sent('CheckOutSavePayType', 'PresaleSavePayType')).toEqual([
      {
        bill_id,
        department_id: '101',
        pay_type: 'ALIPAY',
        sums: price,
        terminal_type: 1,
        ...(isPresale ? {} : { isAsync: false }),
      },
    ]);
    expect(phone.requests(`${payments}Pay`)).toMatchObject([{ bill_id, depot_code: '101', system_type: '19' }]);
    expect(sent('MiraBillsSubmitCheckOut', 'PresaleSubmit')).toMatchObject([
      { ...ofBill, op_type: 1, change: 0, pay: price, bill_type: '18' },
    ]);
    await expect
      .poll(() => phone.requests(isPresale ? 'BD1R' : 'BC4F'))
      .toEqual([isPresale ? { bill_id, opr_type: '0' } : { bill_id }]);
  });
}

test('who shares a SKU keeps his share, on whichever page of the clerks he stands', async ({ phone }) => {
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ id }) => id === '3001')!;
  // The twenty new clerks run from 390 to 3919. The second sharer is the last of them, so the
  // first page of 15 can't contain him.
  for (let at = 0; at < 20; at++) db.users.push({ ...clerk, id: `39${at}`, code: `new${at}`, name: `新人${at}` });
  const bill = openBill(phone, 1);
  const [line] = bill.lines;
  const shares = [
    { clerkId: '3001', percent: 70 },
    { clerkId: '3919', percent: 30 },
  ];
  line!.clerkShares = shares;
  const page = await phone.open('html/shop/select_sku_clerk', {
    params: { bill_id: bill.id, department_id: '101', bill_type: '18', clothing_id: line!.skuId },
  });
  await expect(page.locator('.share')).toHaveCount(2);
  // Page 2 runs from (2 - 1) * 15 = 15 to 30.
  expect(phone.requests('BD2G').map(({ pageIndex, pageSize, start, end }) => [pageIndex, pageSize, start, end].join())).toEqual([
    '1,15,0,15',
    '2,15,15,30',
  ]);
  await page.getByText('确定').click();
  await expect.poll(() => line!.clerkId).toBe('3001');
  // Confirming without a change must write back 70 and 30 as they were.
  expect(line!.clerkShares).toEqual(shares);
});
