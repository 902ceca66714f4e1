/*
 * Walks through retail bills as they are sold, listed, summed, shared between clerks, tracked and
 * invoiced. Some tests read the expected values from the backoffice's db, or change a record there
 * before a page opens; others replace a service's answer with phone.answer, so that odd values can
 * be traced exactly. The helper after performs a tap and hands back the page that it opens, which
 * is how a test moves from a list to a detail and on.
 */
import { addLine } from '../../../backoffice/cashier/bills/lines';
import { currentBill } from '../../../backoffice/cashier/bills/open';
import { day } from '../../../backoffice/server/days';
import { addPhoto, expect, test, typeIn } from '../../../tools/testing';
import { paymentCodes } from '../../cashier/fixture';
import { after, clerkOf, dealsOf, saleOfTwo, settleInCashier } from '../fixture';

const sale = 'keloBrelService.service.sale.SalesInvoice';
const clerkSale = 'mira-service-mobile/api/mobile/clerksale';

test('a sale stands under "我的" with a higher total, and its receipt is photographed and handed in', async ({ phone }) => {
  test.setTimeout(90_000);
  const { db } = phone.backoffice;
  async function openSales() {
    const centre = await phone.open('html/order/center', { title: '单据中心' });
    const page = await after(phone, () => centre.getByText('零售单').click(), 'order/retail/list');
    await expect(page.locator('.total')).toContainText('元');
    // Turns "1,234.5元" into 1234.5: parseFloat stops at 元, but it would also stop at the comma and
    // give 1 if the commas stayed. The wait for 元 above makes sure that there is a figure to read.
    return { page, total: parseFloat((await page.locator('.total .figure').innerText()).replaceAll(',', '')) };
  }
  // The total may hold earlier sales, so it is read before the new one and later compared by the
  // difference.
  const before = await openSales();
  // The line is put straight into the open bill in the db, and the cart has to show it when it
  // opens, without a search or scan.
  const bill = currentBill(db, '101', 0);
  const { price } = addLine(db, bill, {
    skuId: db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!.skuId,
    quantity: 1,
  });
  const cart = await phone.open('html/shop/shop_cart_frame', { title: '收银', params: { footer_name: 'shop_cart_footer' } });
  await expect(cart.locator('.line')).toHaveCount(1);
  await settleInCashier(phone, { code: paymentCodes.good });

  const { page, total } = await openSales();
  expect(total).toBe(before.total + price);
  const detail = await after(phone, () => page.getByText(bill.code).click(), 'order/retail/detail');
  await expect(detail.locator('.payments')).toContainText(`微信支付¥${price}`);
  await expect(detail.locator('.clerks')).toContainText(clerkOf(db).name);

  const receipts = await phone.open('html/order/retail/receipt', { title: '上传小票' });
  // A locator is looked up anew at each use, so row can be awaited, counted and tapped in
  // whichever tab is open.
  const row = receipts.locator('.row', { hasText: bill.code });
  const editor = await after(phone, () => row.getByText('上传小票').click(), 'order/retail/receipt_edit');
  await addPhoto(phone, editor);
  // Adding a photo saves it by itself, so it has to be in the db before 提交 is tapped. The receipt
  // has the id of its bill.
  await expect.poll(() => db.receipts.find(({ id }) => id === bill.id)?.photos.length).toBe(1);
  await editor.getByRole('button', { name: '提交' }).click();
  await phone.top.getByRole('button', { name: '确定' }).click();
  await expect(row).toContainText(`提交: ${clerkOf(db).name}`);
  // The pattern ends at the bracket, since the count behind it depends on the other receipts.
  await receipts.getByText(/^待提交\(/).click();
  await expect(row).toHaveCount(0);
  await receipts.getByText(/^已提交\(/).click();
  const shown = await after(phone, () => row.click(), 'order/retail/receipt_detail');
  await expect(shown.locator('.photo')).toHaveCount(1);
  await expect(shown.locator('.photo-del, .photo-add')).toHaveCount(0);
});

test('only a store of the omni-channel is offered its orders', async ({ phone }) => {
  const open = () => phone.open('html/order/center', { title: '单据中心' });
  await expect((await open()).locator('.row-title')).toHaveText(['零售单', '全渠道订单中心']);
  // The store loses its channel in the db, and the page has to follow the next time it is opened.
  phone.backoffice.db.stores[0].channelId = 0;
  await expect((await open()).locator('.row-title')).toHaveText(['零售单']);
});

test('rows and total follow tab, period, state and search; a total that failed says so', async ({ phone }) => {
  const { db } = phone.backoffice;
  // The first query for the total fails, and the tap on the message in its place repeats it.
  phone.refuse(`${sale}QueryTotalService`, '', 1);
  const page = await phone.open('html/order/retail/list', { title: '零售单' });
  await page.getByText('获取失败，点击重试').click();
  await expect(page.locator('.total')).toContainText('元');
  // The clerk's own bills carry no clerk's name; it appears on the cards once 本店 shows those of
  // the whole store.
  await expect(page.locator('.clerk')).toHaveCount(0);

  await page.getByText('本店').click();
  // soldAt and day() are compared as text. A date with a time behind it sorts after the bare date,
  // so whatever was sold today is kept.
  const today = db.bills.filter(({ storeId, state, soldAt }) => storeId === '101' && state === 'settled' && soldAt >= day());
  await expect(page.locator('.card .clerk')).toHaveCount(today.length);

  // 自定义 takes over the period chosen before it, so after 本月 it starts on the first of the month.
  // On 2024-05-31 the expected text is "2024-05-" and "01" joined.
  await page.getByText('本月').click();
  await page.getByText('自定义').click();
  await expect(page.locator('[name="start"]')).toHaveText(`${day().slice(0, 8)}01`);
  await page.locator('.input-con .slide-ico').click();
  await page.getByText('已完成').click();
  // The code is typed in small letters with blanks around it, and the field has to turn it back
  // into the stored form.
  await typeIn(page.getByPlaceholder('单号'), ` ${today[0].code.toLowerCase()} `);
  await expect(page.locator('.card')).toHaveCount(1);
  await expect(page.getByPlaceholder('单号')).toHaveValue(today[0].code);
  await expect(page.locator('.total .figure')).toHaveText(`${today[0].payments[0].amount.toLocaleString('en')}元`);
  // The last request comes after all the filters, so tab, period and state have to stand in it
  // together, and the period has to reach to the last second of its end day.
  expect(phone.requests(`${sale}QueryDAOService`).at(-1)).toMatchObject({
    pageindex: '1',
    pagesize: '15',
    choose: '1',
    filter_type: '2',
    start_date: `${day().slice(0, 8)}01 00:00:00`,
    end_date: expect.stringMatching(/ 23:59:59$/),
  });
});

test("a clerk's bills come to the figure that opens them, also where she has shared a sale", async ({ phone }) => {
  const { db } = phone.backoffice;
  const [clerk, other] = db.users.filter(({ storeId }) => storeId === '101');
  // The two shares make up 100 per cent. Of a shared sale of 100 the first clerk is given 60, and
  // her list must count 60 too, or its sum would differ from the figure that opened it.
  saleOfTwo(db).clerkShares = [
    { clerkId: clerk.id, percent: 60 },
    { clerkId: other.id, percent: 40 },
  ];
  const analysis = await phone.open('html/depot/salesan_alysis', { user: 'manager', title: '店员销售分析' });
  const figure = analysis.locator('.sales .list .common-list-item', { hasText: clerk.name }).locator('[tap]').first();
  const amount = Number(await figure.innerText());
  const page = await after(phone, () => figure.click(), 'depot/shop_analysis');
  await expect(page.locator('.total .figure')).toHaveText(`${amount.toLocaleString('en')}元`);
  // Adds up the amounts on the cards. It is a function because poll calls it again until the rows
  // have come, and toBeCloseTo allows for the tiny errors of added fractions.
  const paid = async () =>
    (await page.locator('.card-foot .figure').allInnerTexts()).reduce((sum, text) => sum + Number(text), 0);
  await expect.poll(paid).toBeCloseTo(amount);
});

test("a figure's bills begin with the analysis' days, and keep the server's decimals", async ({ phone }) => {
  // The card keeps the text 128.5000 as it was sent, while the total is formatted as a number and
  // loses the zeros.
  phone.answer(`${clerkSale}/clerksalesub`, () => ({ data: [{ order_code: 'A1', order_fsums: '128.5000' }], total: 1 }));
  phone.answer(`${clerkSale}/salesubtotal`, () => ({ BILL_FSUMS: '128.5000' }));
  const params = { userId: '', orderType: '1', day: '3', strday: '2024-05-01 00:00:00', benday: '2024-05-31 23:59:59' };
  const page = await phone.open('html/depot/shop_analysis', { title: '销售单数明细', params });
  await expect(page.locator('.card')).toContainText('实销金额:128.5000');
  await expect(page.locator('.total .figure')).toHaveText('128.5元');
  await expect(page.locator('.common-tab.active')).toHaveText('自定义');
  // The very first request already has to ask for the days that were handed over, with their times
  // cut off: a default period must not be loaded before them.
  expect(phone.requests(`${clerkSale}/clerksalesub`)[0]).toMatchObject({
    userId: '',
    orderType: '1',
    date: '2024-05-01,2024-05-31',
  });

  const header = await phone.page('base');
  const menu = await after(phone, () => header.locator('.rig-btn').click(), 'UI/slide_menu_right');
  await menu.getByText('调货通知').click();
  await expect.poll(() => phone.windows()).toContain('order_allocation_notify_list');
});

test('a bill sums its rounded payments and names who sends; without a head its window closes', async ({ phone }) => {
  // Rounded one by one, the payments are 10.13, 10.13 and 0, which make 20.26; the raw sum of
  // 20.254 would show as 20.25. The third garment has both names, and department_name is the one
  // to be shown. Any order but "1" gets a null head, for the window that has to close.
  phone.answer(`${sale}DecailQueryService`, ({ text }) => ({
    endanju: text('order_id') === '1' ? { order_no: 'A1' } : null,
    stylelist: [{ pay_sums: 10.125 }, { pay_sums: 10.125 }, { pay_sums: 0.004 }],
    clothinglist: [
      { sent_type: '全渠道' },
      { sent_type: '2', sent_name: '城西店' },
      { sent_name: '城西店', department_name: '湖滨店' },
    ],
  }));
  const page = await phone.open('html/order/retail/detail', { title: '零售单详情', params: { order_id: '1' } });
  await expect(page.locator('.payments .figure, .pay-total')).toHaveText(['¥20.26', '¥10.13', '¥10.13', '¥0']);
  await expect(page.locator('.sender')).toHaveText(['全渠道发货', '城西店', '湖滨店']);
  await phone.open('html/order/retail/detail', { title: '零售单详情', params: { order_id: '2' } });
  await phone.expectToast('获取零售单信息失败');
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('a bill is found by its code too, and its parcel is traced with a token and without the session', async ({ phone }) => {
  const { db } = phone.backoffice;
  const deal = dealsOf(db)[5];
  const { consignee } = deal;
  // The cashier puts the region before the street.
  consignee.street = consignee.province + consignee.city + consignee.district + consignee.street;
  // The page is given the bill's code in the parameter that elsewhere holds an id, and has to find
  // the same bill.
  const params = { order_id: db.bills.find(({ id }) => id === deal.id)!.code };
  const page = await phone.open('html/order/retail/detail', { title: '零售单详情', params });
  // The whole text of an element must equal this street, so a page that puts the region in front a
  // second time fails here.
  await expect(page.getByText(consignee.street, { exact: true })).toBeVisible();
  // Listening starts before the tap, because a request that was sent earlier would be missed. The
  // promise is awaited further down.
  const asked = phone.top.waitForRequest(/getkuaidismart/);
  const tracking = await after(phone, () => page.getByText('查看物流').first().click(), 'order/logistics_tracking');
  await expect(tracking.locator('.step').last()).toHaveText(`快递员已揽收${day(-2).replaceAll('-', '.')} 22:48`);
  await expect(tracking.locator('.parcel')).toContainText(deal.consignee.tel);
  const request = await asked;
  // The full list of names is compared in its order, so one more parameter would fail the test.
  // Playwright gives header names in small letters, hence sessionkey.
  expect([...new URL(request.url()).searchParams.keys()]).toEqual(['com', 'nu', 'time', 'token', '_request_time_']);
  expect(request.headers()).not.toHaveProperty('sessionkey');

  await phone.open('html/order/logistics_tracking', { title: '物流追踪', params: { logistics_no: '404' } });
  await phone.expectToast('该单号暂无物流记录');
  // The page is still open after the empty answer. Without a network its retry has to end in a
  // message too.
  await phone.network('lost');
  const unknown = await phone.page('html/order/logistics_tracking');
  await unknown.getByText('暂无物流信息，点击重试').click();
  await phone.expectToast('抱歉，没有查到相关信息，请检查单号是否正确');
});

test('edition ruvo offers an invoice only where the channel has made a code', async ({ phone }) => {
  const invoices = 'Dorv_Payment.dll/Dorv_Payment';
  const opening = { edition: 'ruvo', title: '零售单详情', params: { order_id: dealsOf(phone.backoffice.db)[0].id } };
  // One refusal covers the first opening: the server's words stand in the toast, and the header
  // gets no button. The second opening of the same bill succeeds and offers the code.
  phone.refuse(`${invoices}/Q71_Wosai__ReceiptOder`, '超时', 1);
  await phone.open('html/order/retail/detail', opening);
  await phone.expectToast('同步电子发票订单信息失败【超时】');
  await expect((await phone.page('base')).locator('.rig-btn')).toHaveCount(0);
  await phone.open('html/order/retail/detail', opening);
  const header = await phone.page('base');
  const code = await after(phone, () => header.getByText('开电子发票').click(), 'UI/qr_code');
  await expect(code.getByText('扫码开电子发票')).toBeVisible();
});
