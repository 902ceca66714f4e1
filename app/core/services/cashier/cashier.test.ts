/*
 * Checks the cashier's calls from a page of the test phone, mainly when things go wrong. The tests
 * make the simulated back office refuse, lose or delay its answers, then compare the fields sent
 * with what the callback and the user were told. A recurring point is the difference between a
 * refusal, which is a known result, and silence, which isn't. The last tests cover the cashier's
 * switches, required fields and large stock queries.
 */
import { Refusal } from '../../../../backoffice';
import { expect, test } from '../../../../tools/testing';

test('without an answer a payment is not known', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const status = () => page.evaluate(() => core.VekApi.Pos.checkPayExceptionStatus('1'));
  // A refusal is still an answer: the status is 0 in both cases, and only `isKnown` tells it from
  // a lost network.
  phone.answer('Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay', () => {
    throw new Refusal('ORDERNOTEXIST');
  });
  expect(await status()).toEqual({ status: 0, isKnown: true });
  await phone.network('lost');
  expect(await status()).toEqual({ status: 0, isKnown: false });
});

test('each call sends its fields and tells a failure in its own way', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const store = await page.evaluate(() => core.userInfo!.DEPARTID);
  // The same store travels as `depot_id` in some services and as `department_id` in others.
  const [bill, ofDepartment] = [
    { bill_id: '7', depot_id: store },
    { bill_id: '7', department_id: store },
  ];
  const [checkout, payment, mira] = [
    'miraBillsCheckoutService.',
    'Dorv_Payment.dll/Dorv_Payment/',
    'Vek.Mira.API.dll/Vek.Mira.API/',
  ];
  // `told` lists the arguments that the callback received; when it is empty, the callback wasn't
  // called and the failure appears only as a toast. `getChannelID` does both: it passes an empty
  // string and shows a message.
  const calls: [name: string, service: string, sent: object, told: unknown[], toast?: string][] = [
    ['cancelPos', `${checkout}CheckOutCancel`, bill, [], '取消收银失败'],
    ['openPos', `${checkout}CheckOutUpdateLock`, { ...bill, bill_lock: 1 }, [], '锁定收银失败'],
    ['cancelWZF', `${payment}Q71_Input_CancelPay`, { ...bill, depot_code: store }, [false, '取消支付失败']],
    ['isOrderExit', 'BBJ7', bill, [false, '验证单据是否存在失败']],
    ['getChannelID', 'miraBillsService.archives.QueryDepotInfoServiceService', { depot_id: '7' }, [''], '获取店铺信息失败'],
    ['getBillSkus', 'B475', bill, [], '获取收银货品列表失败'],
    [
      'getStocks',
      'miraStockService.Depot.QueryStock.SKU',
      { depot_id: store, clothing_idin: '7', pageSize: 100, pageNumber: 1 },
      [],
      '查询商品库存失败',
    ],
    ['getBillStocks', `${mira}Mira_OutPut_CheckOutSubStockInfo`, ofDepartment, [false, '']],
    ['checkOutStock', `${mira}Mira_Check_CheckOutStock`, ofDepartment, [false, '检查库存失败']],
    ['checkOutStockJava', `${checkout}CheckOutStock`, { ...bill, bill_vip_id: '' }, [false, '检查库存失败']],
    ['getQrPayCode', 'Vek.Q71.API/Q71_Mobile_QRCODE_PreCreate', { p0670_id: '7' }, [false, '']],
    ['checkQrPay', 'Vek.Q71.API/Q71_Mobile_QRCODE_Pay', { p0670_id: '7' }, [false, '']],
    ['getVipInfoByVipId', 'B9W3', { vip_id: '7' }, [false, '获取VIP信息失败']],
  ];
  for (const [name, service, sent, told, toast] of calls) {
    // The refusal carries no text, so any message seen below is the call's own: `cancelPos` finds
    // `msg` empty and shows 取消收银失败.
    phone.answer(service, () => {
      throw new Refusal('');
    });
    // The function runs inside the page and can't see the test's variables, so the name is handed
    // over as an argument.
    const seen = await page.evaluate(async (member) => {
      const seen = { told: [] as unknown[], toasts: [] as string[] };
      device.dialogs.toast = ({ text }) => void seen.toasts.push(text);
      await (core.VekApi.Pos as any)[member]('7', (...values: unknown[]) => seen.told.push(...values));
      return seen;
    }, name);
    // A soft check lets the remaining rows run after a mismatch, and the name tells which row it
    // was. Wrapping `sent` in a list also demands exactly one request.
    expect.soft({ ...seen, sent: phone.requests(service) }, name).toEqual({ told, toasts: toast ? [toast] : [], sent: [sent] });
  }
});

test('a lock that got no answer is released before anybody can lock again', async ({ phone }) => {
  const [lock, cancel] = ['UpdateLock', 'Cancel'].map((name) => `miraBillsCheckoutService.CheckOut${name}`) as [string, string];
  phone.lose(lock, 'answer');
  // Keeps the release without an answer, so that the test can look at `openPos` while it is
  // waiting.
  const letGo = phone.hold(cancel);
  const page = await phone.open('html/trial/hello');
  const locked = page.evaluate(async () => core.VekApi.Pos.openPos((await core.getPosBillID())!));
  await expect.poll(() => phone.requests(cancel)).toHaveLength(1);
  // If `openPos` didn't await the release, `locked` would settle first with false. Getting 'waits'
  // after 300 ms shows that it is still pending.
  const first = await Promise.race([locked, page.waitForTimeout(300).then(() => 'waits')]);
  letGo();
  // Once released, the call still ends with false, since the bill isn't locked for this user.
  expect([first, await locked]).toEqual(['waits', false]);
  await phone.expectToast('没有收到答复，请重试');
});

test('without a bill id the open bill is meant, which only users of a store have', async ({ phone }) => {
  const ask = async () => {
    const told: unknown[] = [];
    // The callback stands in the first place, so `isOrderExit` shifts its arguments and looks up
    // the open bill itself.
    await core.VekApi.Pos.isOrderExit((...values) => told.push(...values));
    return { told, bill: core.VekApi.data('bill_id') };
  };
  const { told, bill } = await (await phone.open('html/trial/hello')).evaluate(ask);
  expect(told).toEqual([true, bill]);
  const page = await phone.open('html/trial/hello');
  // Turns the page's user into one of head office, who has no open bill.
  await page.evaluate(() => core.VekApi.getLoginUser({ ...core.userInfo, USERTYPE: '0' }));
  // Without a bill the callback stays silent; `toEqual` passes over a `bill` that is undefined.
  expect(await page.evaluate(ask)).toEqual({ told: [] });
  // The one request is from the first page; the second call returned before asking.
  expect(phone.requests('BBJ7')).toHaveLength(1);
});

test('the switches of the cashier count by its mode, and what lacks a field is not sent', async ({ phone }) => {
  // The rows mix upper and lower case in field names, and text and number in values; both forms
  // must count.
  phone.answer('BBZB', () => [
    { FUNCTION_CODE: 'a', FUNCTION_CLOSE: '1' },
    { FUNCTION_CODE: 'b', function_makeup_close: 1 },
  ]);
  const page = await phone.open('html/trial/hello');
  const switches = await page.evaluate(() =>
    Promise.all(
      ['0', '1', '2'].map(async (type) => {
        const { shown, hidden } = await core.VekApi.Pos.getCashier({ type, department_id: undefined });
        return [shown, hidden].map((rows) => rows.map((row) => row.FUNCTION_CODE).join());
      }),
    ),
  );
  // Each pair is shown, then hidden. Mode 0 goes by `FUNCTION_CLOSE` and mode 1 by
  // `function_makeup_close`: a 1 shows the row, a missing field hides it. Mode 2 lists neither.
  expect(switches).toEqual([
    ['a', 'b'],
    ['b', 'a'],
    ['', ''],
  ]);
  const refusals = await page.evaluate(() =>
    Promise.all([
      core.VekApi.Pos.saveFcUserOrder({}),
      core.VekApi.Pos.CheckOutCheckInfo({ bill_id: '7' }),
      core.VekApi.stock.getStocks(''),
    ]),
  );
  // Only the first missing field is named: the empty record lacks three, yet the message is about
  // `bill_id`.
  expect(refusals.map(({ msg }) => msg)).toEqual(['单据编号不能为空', '参数depot_id不能为空', '缺少必要参数']);
});

test('stock of any number of SKUs is asked for at once', async ({ phone }) => {
  const name = 'miraStockService.Depot.QueryStock.SKU';
  // The handler cuts its answer at `pageSize`, so a query for 150 SKUs with a page of 100 would
  // come back 50 short.
  phone.answer(name, ({ params }) => ({
    v1: String(params.clothing_idin)
      .split(',')
      .slice(0, params.pageSize)
      .map((CLOTHING_ID) => ({ CLOTHING_ID, AVA_NUMS: 3 })),
  }));
  const page = await phone.open('html/trial/hello');
  const stock = await page.evaluate(async () => {
    const list = await core.VekApi.Pos.getStocks(Array.from({ length: 150 }, (_, index) => `sku${index}`));
    return { count: list?.length, last: list?.getStock('sku149'), none: list?.getStock('') };
  });
  // The last SKU proves that nothing was cut off. Its fields are answered in upper case and read
  // in lower case.
  expect(stock).toMatchObject({ count: 150, last: { ava_nums: 3, ava_nums_txt: '可配库存' } });
  expect(stock.none).toBeUndefined();
});
