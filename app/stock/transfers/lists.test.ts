/*
 * Tests the list of sent transfers and the read-only page of a bill through the simulated phone.
 * The first test makes a transfer and returns to the list, then checks how a scan and the other
 * ways of searching replace each other. The second lets the goods of a bill fail once and checks
 * what the retry asks for. Both look at the requests as well as the screen.
 */
import { day } from '../../../backoffice/server/days';
import { expect, test, typeIn } from '../../../tools/testing';
import { tapAgain } from '../../../tools/testing/phone';
import { goodsToSend, openTransfer } from './fixture';

test('a new transfer stands in the list on return, and a scan narrows the list until the next search or tap on a tab', async ({
  phone,
}) => {
  const { db } = phone.backoffice;
  const { sku } = goodsToSend(db);
  // The list begins with this year's.
  for (const transfer of db.transfers) transfer.date = day();
  const list = await phone.open('html/order/allocation/send_list', { edition: 'wum', title: '调拨发货' });
  await expect(list.locator('.bill')).toHaveCount(3);
  const editor = await phone.opened('html/order/allocation/add', async () =>
    (await phone.page('base')).locator('.rig-btn').click(),
  );
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => editor.getByText('收货店铺').click());
  await stores.getByText('[SH01]').click();
  await editor.getByText('创建单据').click();
  await expect(editor.getByText('暂无数据，点击重新获取')).toBeVisible();
  await phone.back();
  await expect(list.locator('.bill')).toHaveCount(4);

  // Only this transfer is given the SKU here, so that the scan can narrow the list to one bill.
  openTransfer(db).lines = [{ ...openTransfer(db).lines[0]!, skuId: sku.id }];
  // Each round scans first and then searches another way. The tab leaves the bill number empty,
  // and typed text arrives with its leading space.
  for (const [lookElsewhere, BILL_ID] of [
    [() => list.locator('.vektab.active').click(), ''],
    [() => typeIn(list.getByPlaceholder('单号'), ' db'), ' db'],
  ] as const) {
    await tapAgain(list.locator('[tap="scan"]'));
    await phone.showCode(sku.barcode);
    // The scanned barcode is turned into its style, and that is what the list searches by.
    await expect.poll(() => phone.requests('B83D').at(-1)?.STYLE).toBe(sku.styleId);
    await expect(list.locator('.bill')).toHaveCount(1);
    await lookElsewhere();
    await expect.poll(() => phone.requests('B83D').at(-1)).toMatchObject({ STYLE: '', BILL_ID });
  }
  // The default period is the whole current year, and the first request covers rows 0 to 10.
  const year = new Date().getFullYear();
  expect(phone.requests('B83D').at(-1)).toMatchObject({
    begdate: `${year}-01-01`,
    enddate: `${year}-12-31`,
    start: '0',
    end: '10',
  });
});

test('a bill without goods to show asks for them alone', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id: p0670_id, code } = db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'received')!;
  phone.refuse('BCW9', '系统繁忙', 1);
  const params = { p0670_id, tmpl: 'allocation_send' };
  const page = await phone.open('html/order/common/detail', { title: '单据明细', params });
  await expect(page.getByText(code)).toBeVisible();
  await page.getByText('系统繁忙，点击重新获取').click();
  await expect(page.locator('.lines .row').first()).toBeVisible();
  // One request in all shows that the retry did not load the rest of the bill again.
  expect(phone.requests('BCOQ')).toHaveLength(1);
});
