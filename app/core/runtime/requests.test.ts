import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { expect, test } from '../../../tools/testing';
import type { Opening, TestPhone } from '../../../tools/testing/phone';

declare const core: typeof import('..');

/** Any page has the whole runtime; this one waits for an answer and does nothing of its own meanwhile. */
const open = (phone: TestPhone, opening?: Opening): Promise<Frame> =>
  phone.open('html/UI/transparent_pop', { params: { msg_op: '…' }, ...opening });

const newestDialog = (phone: TestPhone) => phone.top.locator('iframe').last().contentFrame().getByRole('dialog');

test('every call form reaches the server in its own shape', async ({ phone }) => {
  for (const name of ['a.b', 'B123', 'c.d', 'e/f']) phone.answer(name, () => []);
  const page = await open(phone);
  const calls: [call: () => unknown, path: string, body: object][] = [
    [() => core.VekApi.invoke('a.b', { id: 'x%20 y', list: [1] }), 'api?method=a.b', { id: 'x%20 y', 'list[]': '1' }],
    [() => core.VekApi.invokeOldPage(3, 0, 'B123', { id: 1, none: undefined }), 'Method', { method_id: 'B123', id: '1', start: '20', end: '30' }],
    [
      () => core.VekApi.invokeV3Java('c.d', { PAGEINDEX: 2, pagesize: 20, v1: { id: 'x%20y' } }),
      'api?method=c.d', { method: 'c.d', pageIndex: 2, pageSize: 20, dataJson: { v1: { id: 'x%20y' } } },
    ],
    [
      () => core.VekApi.invokeV3JavaPage('c.d', { depot_id: '7', pageIndex: 1, pageSize: 10, more: { a: 1 }, v1: { filterFields: [{ key: 'k', value: 1 }] } }),
      'api?method=c.d',
      {
        method: 'c.d', pageIndex: 1, pageSize: 10,
        dataJson: {
          v1: { pageNumber: 1, pageSize: 10, showPageNo: true, filterFields: [{ key: 'k', value: 1 }, { key: 'depot_id', value: '7' }] },
          more: { a: 1 },
        },
      },
    ],
    [
      () => core.VekApi.microservice('e/f', 'no json'),
      'Microservice', { method_id: 'e/f', content_type: 'application/x-www-form-urlencoded;charset=UTF-8' },
    ],
    [
      () => core.VekApi.microservicePage('e/f', { content_type: 'application/json', PAGESIZE: '5' }),
      'Microservice', { method_id: 'e/f', content_type: 'application/json', pageIndex: 0, pageSize: 5 },
    ],
  ];
  for (const [call, path, body] of calls) {
    const [request] = await Promise.all([phone.top.waitForRequest(/\/mobile\//), page.evaluate(call)]);
    const text = request.postData() ?? '';
    const { _request_time_, ...sent } = text.startsWith('{') ? JSON.parse(text) : Object.fromEntries(new URLSearchParams(text));
    expect.soft(request.url().split('/mobile/')[1]).toBe(path);
    expect.soft(sent, path).toEqual(body);
    expect.soft(request.headers()).toMatchObject({ sessionkey: /.+/ , token: /.+/ });
  }
});

test('answers come back as results, once and by both ways', async ({ phone }) => {
  phone.answer('paged', ({ params }) => ({ data: [params.search], total: 12 }));
  phone.answer('refused', () => {
    throw new Refusal('不行');
  });
  phone.answer('broken', () => new Response('<html>Bad gateway</html>'));
  phone.answer('confirmed', () => new Response('true'));
  phone.answer('B123', () => ({ total: 21, data: [1] }));
  const page = await open(phone);

  const { told, awaited } = await page.evaluate(async () => {
    const told: unknown[] = [];
    core.VekApi.on('AllTaskDoned', () => told.push('all done'));
    const query = { search: '中', pageIndex: 2, pageSize: 10 };
    const awaited = await core.VekApi.invokeV3Java('paged', query, ({ data }) => told.push(data));
    return { told, awaited: awaited.data };
  });
  expect(awaited).toMatchObject({ data: ['中'], TOTAL: 12, PAGECOUNT: 2, PAGEINDEX: 2, PAGESIZE: 10 });
  expect(told).toEqual(['all done', awaited]);

  expect(await page.evaluate(() => core.VekApi.invoke('refused'))).toMatchObject({ success: false, msg: '不行' });
  expect(await page.evaluate(() => core.VekApi.invoke('broken'))).toMatchObject({ success: false, msg: '解析数据出错', unanswered: true });
  expect(await page.evaluate(() => core.VekApi.invoke('confirmed'))).toMatchObject({ success: true, data: {} });
  expect(await page.evaluate(() => core.VekApi.invokeOld('B123'))).toMatchObject({ status: 1, obj: { data: [1] } });
  expect(await page.evaluate(() => core.VekApi.invokeOld('B000'))).toEqual({ status: -1, msg: '未找到业务配置文件！[B000]' });
  expect(await page.evaluate(() => core.VekApi.invokeOldPage(1, 10, 'B123')))
    .toMatchObject({ status: 1, data: { data: [1], TOTAL: 21, PAGECOUNT: 3, PAGEINDEX: 1 } });
  await phone.network('lost');
  expect(await page.evaluate(() => core.VekApi.invoke('paged'))).toMatchObject({ success: false, msg: '网络异常,请求中断' });
});

test('local files are uploaded by the phone itself', async ({ phone }) => {
  phone.answer('UploadFile', ({ params, files }) => [params.kind, ...files.map(({ field, content }) => field + content)]);
  const page = await open(phone);
  const result = await page.evaluate(async () => {
    await device.files.write('fs://note.txt', '内容');
    return core.VekApi.invoke('upload', { apiAjax: 1, kind: 'note', files: { file: 'fs://note.txt' } });
  });
  expect(result).toMatchObject({ success: true, data: { obj: ['note', 'file内容'] } });
});

test('editions have their own words and settings', async ({ phone }) => {
  const keys = ['YAN_SE', 'JI_FEN', 'FA_YOU_HUI_QUAN'];
  for (const [edition, words, showSave] of [
    ['base', ['颜色', '积分', undefined], true], ['ruvo', ['规格1', '积分', undefined], true], ['tarvon', ['颜色', '返利', '发红包'], false],
  ] as const) {
    const page = await open(phone, { edition });
    expect.soft(await page.evaluate((asked) => asked.map((key) => core.Lang.get(key)), keys), edition).toEqual(words);
    expect.soft(await page.evaluate(() => getCustomPhotoBrowserSettings?.().showSave), edition).toBe(showSave);
  }
});

test('who asks for a script that is on its way waits for it too', async ({ phone }) => {
  const page = await open(phone);
  const found = await page.evaluate(() => Promise.all([1, 2].map(async () => {
    await core.Brel.loadScript(['script/none.js', 'script/site_data_address.js']);
    return typeof arrCity;
  })));
  expect(found).toEqual(['object', 'object']);
});

test('an expired session is told to all pages', async ({ phone }) => {
  const page = await open(phone, { user: null });
  const [event, result] = await page.evaluate(() => Promise.all([
    new Promise((resolve) => device.events.on('userLogInvalid', () => resolve('told'))),
    core.VekApi.invoke('keloBrelService.service.user.QueryDepotClerksubService'),
  ]));
  expect([event, result.msg]).toEqual(['told', '登录信息已失效，请重新登录']);
});

test('a refused login leaves everybody as they were', async ({ phone }) => {
  const page = await open(phone, { user: 'manager' });
  const logIn = (code: string, password: string) =>
    page.evaluate(async (given) => {
      const { success, msg } = await core.VekApi.login(...given);
      return { success, msg, now: core.VekApi.getLoginUser().USERCODE, stored: core.VekApi.getJson(device.store.get('userinfo')).USERCODE };
    }, [code, password] as [string, string]);
  const stays = { success: false, now: 'manager', stored: 'manager' };
  const ownRecord = 'keloBrelService.service.user.QueryDepotClerksubService';

  expect(await logIn('clerk', 'wrong')).toMatchObject(stays);
  phone.answer(ownRecord, () => ({ user_leave: '1' }));
  expect(await logIn('clerk', '123456')).toEqual({ ...stays, msg: '当前用户已离职不允许登录' });
  phone.answer(ownRecord, () => {
    throw new Refusal('');
  });
  expect(await logIn('clerk', '123456')).toEqual({ ...stays, msg: '获取用户信息失败' });

  phone.answer(ownRecord, () => [{ user_leave: '0', user_sex: '2' }]);
  expect(await logIn('clerk', '123456')).toEqual({ success: true, msg: '', now: 'clerk', stored: 'clerk' });
  expect(await page.evaluate(() => core.VekApi.getPassword())).toBe('123456');
  expect(await page.evaluate(() => device.store.get('userinfo'))).not.toContain('123456');
});

test('where accounts are bound, the first phone keeps the account', async ({ phone }) => {
  const page = await open(phone, { edition: 'vuq', user: null });
  const logIn = () => page.evaluate(async () => (await core.VekApi.login('clerk', '123456')).msg);
  const binding = 'keloBrelService.service.user.UpdateUserDeviceService';
  expect(await logIn()).toBe('');
  await expect.poll(() => phone.requests(binding)).toHaveLength(1);
  expect(await logIn()).toBe('');
  expect(phone.requests(binding)).toHaveLength(1);
  phone.answer('keloBrelService.service.user.QueryUserDeviceService', () => ({ deviceId: 'another', isBind: '1' }));
  expect(await logIn()).toBe('账号已绑定其他设备，不允许在当前设备登录');
});

test('without an answer a payment is not known, and no password has to change', async ({ phone }) => {
  const page = await open(phone);
  const status = () => page.evaluate(() => core.VekApi.Pos.checkPayExceptionStatus('1'));
  phone.answer('Dorv_Payment.dll/Dorv_Payment/Q71_Input_ExceptionRepay', () => {
    throw new Refusal('ORDERNOTEXIST');
  });
  expect(await status()).toEqual({ status: 0, isKnown: true });
  await phone.network('lost');
  expect(await status()).toEqual({ status: 0, isKnown: false });

  void page.evaluate(() => core.VekApi.checkPass('123456')).catch(() => {});
  const dialog = newestDialog(phone);
  await expect(dialog.getByRole('button')).toHaveText(['取消', '重试']);
});

test('an expired password leads to the window that changes it, or to another account', async ({ phone }) => {
  phone.answer('miraBillsArchivesService.archives.CheckPwdEffeAndFailReminDayService', () => {
    throw new Refusal('PWD:密码已过期', { v1: '1' });
  });
  const page = await open(phone);
  const dialog = newestDialog(phone);
  void page.evaluate(() => core.VekApi.checkPass('123456')).catch(() => {});
  await dialog.getByRole('button', { name: '切换账号' }).click();
  await expect.poll(() => phone.windows()).toContain('login');
  await page.evaluate(() => device.windows.close('login'));

  const changed = page.evaluate(() => core.VekApi.checkPass('123456'));
  await expect(dialog).toContainText('密码已过期');
  await dialog.getByRole('button', { name: '修改密码' }).click();
  await expect.poll(() => phone.windows()).toContain('edit_pass');
  await page.evaluate(() => core.VekApiUI.sendEvent('edit_pass_event', 1));
  expect(await changed).toBe(1);
});

test('stock of any number of SKUs is asked for at once', async ({ phone }) => {
  const name = 'miraStockService.Depot.QueryStock.SKU';
  phone.answer(name, ({ params }) => ({
    v1: String(params.clothing_idin).split(',').slice(0, params.pageSize).map((CLOTHING_ID) => ({ CLOTHING_ID, AVA_NUMS: 3 })),
  }));
  const page = await open(phone);
  const stock = await page.evaluate(async () => {
    const list = await core.VekApi.Pos.getStocks(Array.from({ length: 150 }, (_, index) => `sku${index}`));
    return { count: list?.length, last: list?.getStock('sku149'), none: list?.getStock('') };
  });
  expect(stock).toMatchObject({ count: 150, last: { ava_nums: 3, ava_nums_txt: '可配库存' } });
  expect(stock.none).toBeUndefined();
});
