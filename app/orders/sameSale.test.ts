/*
 * Sells, takes back and exchanges goods through the app's pages, and after each step compares the
 * figures of many services with those from before. allTell collects them by place, changed works
 * out what they should have become, and bringBack and settle carry a return or an exchange from
 * the old bill to the cashier. The steps build on each other and can't be reordered: the return
 * needs the bill of the sale, and the exchange takes another piece from that bill.
 */
import type { Frame } from '@playwright/test';
import { stockOf } from '../../backoffice/goods/shelves';
import { day } from '../../backoffice/server/days';
import { expect, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';
import { goods, members, PatientClerk } from '../cashier/fixture';
import { after, clerkOf, settleInCashier } from './fixture';

/**
 * Gives the types alone: the value exists in the app's page, where the callback of evaluate runs,
 * and not in the test.
 */
declare const core: typeof import('core');

/** The sales figures that a page shows, for the clerk, her store or a member. */
type Told = Partial<Record<'amount' | 'bills' | 'pieces', number>>;

/**
 * Rounds to cents, so that added fractions and texts can be compared: 0.1 + 0.2 becomes 0.3, and
 * "128.5000" becomes 128.5.
 */
const number = (value: unknown) => Math.round(Number(value) * 100) / 100;

/** The figures of all services behind the pages, each called as its page calls it. */
async function allTell(phone: TestPhone, edition: string, memberId: string, skuId: string): Promise<Record<string, Told>> {
  const { id: user_id, storeId: depot_id } = clerkOf(phone.backoffice.db);
  const [date, store] = [day(), { depot_id, department_id: depot_id }];
  const [beg, end] = [`${date} 00:00:00`, `${date} 23:59:59`];
  const page = await phone.open('html/index_my', { edition });
  const ask = async (name: string, params: object): Promise<any> => {
    // The callback runs inside the page and sees no variables of this function, so name and params
    // are handed over as its argument. The round trip through JSON leaves plain data that can be
    // carried back.
    const { success, data, ...reply } = await page.evaluate(
      async ([service, sent]) => {
        const result = await core.VekApi[service.startsWith('mira-') ? 'microservice' : 'invoke'](service, sent);
        return JSON.parse(JSON.stringify(result));
      },
      [name, params] as const,
    );
    expect(success, `${name}: ${reply.msg}`).toBe(true);
    // The answers have several shapes: a JSON text is parsed, and a list with a single record is
    // replaced by that record. Longer lists and plain objects stay as they are.
    const found = typeof data === 'string' ? JSON.parse(data) : data;
    return Array.isArray(found) && found.length === 1 ? found[0] : found;
  };

  const quota = (role_id: string) =>
    ask('com.kelo.app.service.quota.QueryClerkQuotaSumService', { role_id, ...store, user_id, date: 1, date_type: '1' });
  const orders = { clerk_id: user_id, depot_id, choose: '0', filter_type: '0', invoice_id: '', start_date: beg, end_date: end };
  const ofClerk = { beg_date: beg, end_date: end, user_id, clerk_id: user_id, department_id: depot_id };
  const days = { user_id, depot_ids: depot_id, beg_date: date, end_date: date };
  // Promise.all keeps the order of the calls, whichever ends first, so a new call must take the
  // same position in both lists.
  const [home, ofStore, ordered, sold, wages, report, member, style, general, clerks, card] = await Promise.all([
    quota('0'),
    quota('1'),
    ask('keloBrelService.service.sale.SalesInvoiceQueryTotalService', orders),
    ask('MiraBrelService.clerk.QueryClerkSaleDataService', ofClerk),
    ask('com.kelo.app.service.mycommission.QueryMycommissionService', { date, state: '1', user_id }),
    ask('com.kelo.app.service.report.QueryReportDayService', { depot_id, date }),
    ask('keloBrelService.service_collection.CollectionQueryTwoService', { vip_id: memberId }),
    ask('MiraBrelService.clothing.QueryClothingSaleByStyleAndClothingService', {
      department_id: depot_id,
      style_id: '',
      clothing_id: skuId,
    }),
    ask('MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService', days),
    ask('MiraBrelService.indicator_analysis.QueryClerkArchieveAnalysisService', {
      ...days,
      department_id: depot_id,
      check_name: '',
      dealer_ids: '',
      depot_check_name: '',
      manage_typeId: '',
      pageIndex: 1,
      pageSize: 50,
      select_type: 1,
      order_column: 1,
      order_type: 0,
    }),
    ask('MiraBrelService.Vip.QueryVipDetailService', { vip_id: memberId }),
  ]);
  // A place lists just the figures that its service tells, and changed keeps to those names.
  // Commission and points are read as amounts too: a fw_sum of 3 stands for sales of 300, and one
  // point for one yuan.
  return {
    'the home page': { amount: number(home.bill_ssum) },
    "the store's target": { amount: number(ofStore.bill_ssum) },
    'the order centre': { amount: number(ordered.BILL_FSUMS) },
    "the clerk's sales": { amount: number(sold.sale_sum), bills: number(sold.sale_bill), pieces: number(sold.sale_num) },
    // The commission is one per cent.
    'her commission': { amount: number(wages.fw_sum * 100) },
    "the store's report": { amount: number(report.all_money), bills: number(report.bill_num), pieces: number(report.counts) },
    'the member': { amount: number(member.vip_retail_sums), bills: number(member.history_sale_num) },
    'her points': { amount: number(member.vip_score) },
    "the store's indicators": { amount: number(general.sale_sum) },
    "the clerk's share of the target": { amount: number(clerks.data.find(({ id }: { id: string }) => id === user_id).sale_sums) },
    "the member's card": { amount: number(card.vip_retail_sums) },
    'the goods': { pieces: number(style.day_sale_num) },
  };
}

/** The same figures, with one change to all of them. */
const changed = (told: Record<string, Told>, change: Required<Told>) =>
  Object.fromEntries(
    Object.entries(told).map(([place, figures]) => [
      place,
      Object.fromEntries(Object.entries(figures).map(([name, value]) => [name, number(value + change[name as keyof Told])])),
    ]),
  );

/**
 * Finds the bill by its code, unfolds its lines and opens the editor with one piece of the first
 * line marked as coming back. The button's text also decides which page is awaited.
 */
async function bringBack(phone: TestPhone, edition: string, code: string, button: string): Promise<Frame> {
  const list = await phone.open('html/order/customer/order_list', { title: '退换货', edition });
  const card = list.locator('.card', { hasText: code });
  await card.locator('[tap="toggleLines"]').click();
  const address = `order/customer/${button === '部分退货' ? 'return' : 'exchange'}`;
  const editor = await after(phone, () => card.getByRole('button', { name: button, exact: true }).click(), address);
  await editor.getByLabel('减一').first().click();
  return editor;
}

async function settle(phone: TestPhone, editor: Frame): Promise<void> {
  // The -1 shows that the tap on 减一 has reached the field; going on earlier could take an
  // unchanged line to the cashier.
  await expect(editor.getByLabel('数量').first()).toHaveValue('-1');
  await after(phone, () => editor.getByRole('button', { name: '去收银' }).click(), 'shop/shop_cart_frame');
  await settleInCashier(phone);
}

for (const edition of ['base', 'tkw'])
  test(`a sale, a return and an exchange are the same on every page that tells of them, edition ${edition}`, async ({
    phone,
  }) => {
    test.setTimeout(180_000);
    const { db } = phone.backoffice;
    const member = members(phone)[0]!;
    // The exchange needs a second size in stock, so sku is chosen such that another one of the
    // same styleColorId has free pieces in store 101. That one becomes other.
    const sku = goods(phone).find(({ id, styleColorId }) =>
      db.skus.some((other) => other.styleColorId === styleColorId && other.id !== id && stockOf(db, '101', other.id).free),
    )!;
    const other = db.skus.find(
      ({ id, styleColorId }) => styleColorId === sku.styleColorId && id !== sku.id && stockOf(db, '101', id).free,
    )!;
    const stocks = () => [sku, other].map(({ id }) => stockOf(db, '101', id).onHand);
    const [held, heldOther] = stocks() as [number, number];
    // The db may hold earlier sales, so the test compares differences and not absolute figures.
    const before = await allTell(phone, edition, member.id, sku.id);

    const cart = await phone.open('html/shop/shop_cart_frame', {
      title: '收银',
      edition,
      params: { footer_name: 'shop_cart_footer' },
    });
    await typeIn(cart.locator('#searchKey'), sku.barcode);
    // The scanned line starts with one piece, and two taps make it three. Waiting for each number
    // keeps the second tap from coming too early.
    for (const shown of ['2', '3']) {
      await cart.getByLabel('加', { exact: true }).click({ delay: 400 });
      await expect(cart.locator('.stepper .ipt')).toHaveText(shown);
    }
    await new PatientClerk(phone, { edition, member: member.mobile }).sell();
    const sold = await allTell(phone, edition, member.id, sku.id);
    // At a price of 100, the amounts rise by 300, the counts of bills by 1 and those of pieces by
    // 3.
    expect(sold).toEqual(changed(before, { amount: sku.price * 3, bills: 1, pieces: 3 }));
    expect(stocks()).toEqual([held - 3, heldOther]);

    // The pages don't hand the new bill's code to the test, so it is looked up by the member.
    // Bills without a cashierId are passed over.
    const { code } = db.bills.find(({ memberId, cashierId }) => memberId === member.id && cashierId)!;
    await settle(phone, await bringBack(phone, edition, code, '部分退货'));
    const returned = await allTell(phone, edition, member.id, sku.id);
    // The amount falls by one price, but the number of bills stays: a return neither counts as a
    // new bill nor takes the old one away.
    expect(returned).toEqual(changed(sold, { amount: -sku.price, bills: 0, pieces: -1 }));

    // Another size costs the same: only the stock knows the difference.
    const editor = await bringBack(phone, edition, code, '同款换货');
    await editor.locator('#sku').fill(other.barcode);
    await editor.getByRole('button', { name: '添加' }).click();
    await expect(editor.locator('.line')).toHaveCount(2);
    // With one piece in the added line, one price goes out and one comes back, which makes the
    // difference ¥0.
    await editor.getByLabel('加一').last().click();
    await expect(editor.locator('.foot-bar')).toContainText('差额 ¥0');
    await settle(phone, editor);
    const exchanged = await allTell(phone, edition, member.id, sku.id);
    // One piece in and one out leave the clerk's and the store's pieces equal. The goods are asked
    // for by the id of sku alone, so they count one less.
    expect(exchanged).toEqual({ ...returned, 'the goods': { pieces: returned['the goods']!.pieces! - 1 } });
    // Three pieces went out and one came back twice: held - 3 + 1 + 1. The other size has lost the
    // one that was handed over.
    expect(stocks()).toEqual([held - 1, heldOther - 1]);
  });
