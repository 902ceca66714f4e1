/*
 * Runs the pay type chooser and the seller functions in a phone page against a fake back office,
 * and checks what the callers get back. The tests change the back office's data or answers first,
 * then call `core.Brel` inside the page and compare the returned values outside it. Two of them
 * replace a device function, so that windows or toasts are recorded instead of shown.
 */
import '../../ui/fixture';
import { Refusal } from '../../../../backoffice';
import { expect, test } from '../../../../tools/testing';

test('a pay type is chosen from those that the store offers, and the answer reaches who asked', async ({ phone }) => {
  const { payTypes } = phone.backoffice.db;
  const own = payTypes.filter(({ storeId }) => storeId === '101');
  Object.assign(
    own.find(({ code }) => code === 'CASH')!,
    { order: 0 },
  );
  // Sales in the app ask for `MOBILE`, so a type shown only for `PC` must drop out of the list.
  Object.assign(
    own.find(({ code }) => code === 'ALIPAY')!,
    { shownFor: ['PC'] },
  );
  const page = await phone.open('html/trial/hello');
  const chosen = await page.evaluate(async () => {
    const { choose, asked } = { choose: core.Brel.toChoosePayTypes, asked: [] as any[] };
    device.windows.openFrame = (request) => void asked.push(request.params);
    const first = choose({ amount: 12 });
    const second = choose({ type: 'VIP_PURSE' });
    // Both calls load the pay types before they open their window, so the requests arrive some
    // time later.
    while (asked.length < 2) await new Promise((resolve) => setTimeout(resolve, 5));
    // The later question is answered first. Each answer travels under its own `eventName`, so a
    // mix-up would swap the two results. `reverse` also reorders `asked` itself, which is why the
    // requests are found by amount below.
    for (const { eventName, paytypes } of asked.reverse()) device.events.send(eventName, { data: paytypes[0] });
    return { answers: await Promise.all([first, second]), asked };
  });
  const [sale, wallet] = [12, undefined].map((amount) => chosen.asked.find((params) => params.amount === amount));
  expect(sale.paytypes.slice(0, 2)).toEqual([
    { PAY_TYPE: 'CASH', PAY_TYPE_NAME: '现金', DEFAULT: 0, ORDER: 0 },
    { PAY_TYPE: 'WXPAY', PAY_TYPE_NAME: '微信支付', DEFAULT: 1, ORDER: 1 },
  ]);
  expect(JSON.stringify(sale.paytypes)).not.toContain('ALIPAY');
  expect(wallet.paytypes).toHaveLength(3);
  expect(chosen.answers).toEqual([sale.paytypes[0], wallet.paytypes[0]]);

  // The type is compared with its exact case, so "mobile" is refused although `MOBILE` exists.
  expect(await page.evaluate(() => core.Brel.toChoosePayTypes({ type: 'mobile' }))).toBeUndefined();
  await expect(phone.top.getByText('未知的设置类型mobile')).toBeVisible();
});

test('when the store can’t be looked up, nothing says that it has no pay types', async ({ phone }) => {
  phone.answer('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DepotPartialMessage', () => {
    throw new Refusal('店铺资料维护中');
  });
  const page = await phone.open('html/trial/hello');
  const shown = await page.evaluate(async () => {
    const texts: string[] = [];
    device.dialogs.toast = ({ text }) => void texts.push(text);
    await core.Brel.toChoosePayTypes();
    return texts;
  });
  // A failed lookup gives undefined, not an empty list, so the toast about missing pay types must
  // not follow the server's reason.
  expect(shown).toEqual(['店铺资料维护中']);
});

test("a bill is sold by the store that its header names, else by the page's own", async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { params: { depot_id: '101' } });
  const sellers = await page.evaluate(async () => {
    const found = [];
    // The order matters: `_d_mustchooseSaleDepot` is set to true by the first chosen store and
    // isn't set back, so the two cases without a choice come first. '' and 0 count as a choice of
    // the own store, 101.
    for (const S_DEPARTMENT_ID of [undefined, null, '', 0, '102']) {
      const store = (await core.Brel.setRightTopBillSaleDepotInfo({ S_DEPARTMENT_ID }, () => {}))!;
      found.push([
        store.DEPARTMENT_ID,
        store.IS_CHOSE,
        core.VekApi._d_saleDepot?.DEPARTMENT_ID ?? '',
        core.VekApi._d_mustchooseSaleDepot,
      ]);
    }
    return found;
  });
  expect(sellers).toEqual([
    ['101', false, '', false],
    ['101', false, '', false],
    ['101', true, '101', true],
    ['101', true, '101', true],
    ['102', true, '102', true],
  ]);
});

test("the seller of a bill is chosen among related stores and shows in the window's header", async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { title: '收银', params: { depot_id: '101' } });
  const seller = await page.evaluate(async () => {
    const bill = (await core.getPosBillID())!;
    const [store] = (await core.Brel.getSaleDepots()) as any[];
    await core.Brel.updateBillSaleDepot(bill, store.department_id, '101');
    // Without a callback the store's name goes to the window's header.
    await core.Brel.setRightTopBillSaleDepotInfo(await core.getBillInfo(bill));
    return store.department_name;
  });
  await expect((await phone.page('base')).getByText(seller)).toBeVisible();
});
