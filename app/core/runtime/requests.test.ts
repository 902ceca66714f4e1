/*
 * Runs the request functions inside a real page on a test phone and checks both ends: what reaches
 * the server and what the caller gets back. A test first registers answers by method name with
 * `phone.answer`, then opens a page and calls `core.VekApi` there through `evaluate`. Results come
 * back as plain data, and `phone.requests` or the back office's list of faults shows the server's
 * side. Methods without a registered answer leave a fault, which the tests take off the list
 * themselves.
 */
import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { expect, test } from '../../../tools/testing';
import type { Opening, TestPhone } from '../../../tools/testing/phone';

/**
 * A type only: `core` exists in the page, so just the functions handed to `evaluate` can use it.
 * Those functions are sent as text and can't see variables of the test unless these are passed as
 * arguments.
 */
declare const core: typeof import('..');

/** Opens a page that waits for an answer and sends no requests of its own. Like any page it has the whole runtime. */
const open = (phone: TestPhone, opening?: Opening): Promise<Frame> =>
  phone.open('html/UI/transparent_pop', { params: { msg_op: '…' }, ...opening });

test('every call form reaches the server in its own shape', async ({ phone }) => {
  for (const name of ['a.b', 'B123', 'c.d', 'e/f']) phone.answer(name, () => []);
  const page = await open(phone);
  const user = await page.evaluate(() => core.VekApi.getLoginUser());
  // The bodies pin down the conversions. Page 3 with size 0 asks for 20 to 30, thus ten rows a
  // page, and an undefined field isn't sent. `invokeV3JavaPage` appends the plain field `depot_id`
  // to the filters already in `v1`, but leaves the record `more` beside it. Page fields are found
  // in any case and sent as numbers, so PAGESIZE '5' arrives as 5, with page 0 when none is given.
  const calls: [call: () => unknown, path: string, body: object][] = [
    [() => core.VekApi.invoke('a.b', { id: 'x%20 y', list: [1] }), 'api?method=a.b', { id: 'x%20 y', 'list[]': '1' }],
    [
      () => core.VekApi.invokeOldPage(3, 0, 'B123', { id: 1, none: undefined }),
      'Method',
      { method_id: 'B123', id: '1', start: '20', end: '30' },
    ],
    [
      () => core.VekApi.invokeV3Java('c.d', { PAGEINDEX: 2, pagesize: 20, v1: { id: 'x%20y' } }),
      'api?method=c.d',
      { method: 'c.d', pageIndex: 2, pageSize: 20, dataJson: { v1: { id: 'x%20y' } } },
    ],
    [
      () =>
        core.VekApi.invokeV3JavaPage('c.d', {
          depot_id: '7',
          pageIndex: 1,
          pageSize: 10,
          more: { a: 1 },
          v1: { filterFields: [{ key: 'k', value: 1 }] },
        }),
      'api?method=c.d',
      {
        method: 'c.d',
        pageIndex: 1,
        pageSize: 10,
        dataJson: {
          v1: {
            pageNumber: 1,
            pageSize: 10,
            showPageNo: true,
            filterFields: [
              { key: 'k', value: 1 },
              { key: 'depot_id', value: '7' },
            ],
          },
          more: { a: 1 },
        },
      },
    ],
    [
      () => core.VekApi.microservice('e/f', 'no json'),
      'Microservice',
      { method_id: 'e/f', content_type: 'application/x-www-form-urlencoded;charset=UTF-8' },
    ],
    [
      () => core.VekApi.microservicePage('e/f', { content_type: 'application/json', PAGESIZE: '5' }),
      'Microservice',
      { method_id: 'e/f', content_type: 'application/json', pageIndex: 0, pageSize: 5 },
    ],
  ];
  for (const [call, path, body] of calls) {
    // The wait starts before the call, or a quick request could pass unseen.
    const [request] = await Promise.all([phone.top.waitForRequest(/\/mobile\//), page.evaluate(call)]);
    const text = request.postData() ?? '';
    // The body is JSON or form fields, depending on the call form. `_request_time_` differs from
    // run to run, so it is taken out before the comparison.
    const { _request_time_, ...sent } = text.startsWith('{') ? JSON.parse(text) : Object.fromEntries(new URLSearchParams(text));
    expect.soft(request.url().split('/mobile/')[1]).toBe(path);
    expect.soft(sent, path).toEqual(body);
    expect.soft(request.headers()).toMatchObject({ sessionkey: user.SESSIONKEY, token: user.TOKEN });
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
  // Exact equality shows three things: the callback ran once, it got the same data as the promise,
  // and 'AllTaskDoned' was told before it.
  expect(told).toEqual(['all done', awaited]);

  expect(await page.evaluate(() => core.VekApi.invoke('refused'))).toMatchObject({ success: false, msg: '不行' });
  // A page of HTML instead of JSON doesn't tell whether the request was carried out, hence
  // `unanswered`.
  expect(await page.evaluate(() => core.VekApi.invoke('broken'))).toMatchObject({
    success: false,
    msg: '解析数据出错',
    unanswered: true,
  });
  // None of these bodies states an outcome, not even the one with a friendly message, so they must
  // not pass for success. The old call form reports them as status -1.
  for (const silence of ['', 'null', '{}', '"好"', '{"msg":"好"}']) {
    phone.answer('silent', () => new Response(silence));
    phone.answer('B125', () => new Response(silence));
    expect.soft(await page.evaluate(() => core.VekApi.invoke('silent'))).toMatchObject({ success: false, unanswered: true });
    expect.soft(await page.evaluate(() => core.VekApi.invokeOld('B125'))).toMatchObject({ status: -1 });
  }
  expect(await page.evaluate(() => core.VekApi.invoke('confirmed'))).toMatchObject({ success: true, data: {} });
  expect(await page.evaluate(() => core.VekApi.invokeOld('B123'))).toMatchObject({ status: 1, obj: { data: [1] } });
  expect(await page.evaluate(() => core.VekApi.invokeOld('B000'))).toEqual({ status: -1, msg: '未找到业务配置文件！[B000]' });
  // B000 has no answer, which leaves one fault. `splice(0)` empties the list while reading it.
  expect(phone.backoffice.faults.splice(0)).toHaveLength(1);
  phone.answer('B124', () => Response.json({ data: null }));
  expect(await page.evaluate(() => core.VekApi.invokeOld('B124'))).toEqual({ status: 1, msg: '' });
  // 21 rows by 10 make 3 pages, the last with a single row.
  expect(await page.evaluate(() => core.VekApi.invokeOldPage(1, 10, 'B123'))).toMatchObject({
    status: 1,
    data: { data: [1], TOTAL: 21, PAGECOUNT: 3, PAGEINDEX: 1 },
  });
  // Comes last because the network stays lost for the rest of the test.
  await phone.network('lost');
  expect(await page.evaluate(() => core.VekApi.invoke('paged'))).toMatchObject({ success: false, msg: '网络异常,请求中断' });
});

test('the register waits for the last of its requests, and holds them back when told to', async ({ phone }) => {
  phone.answer('a', () => []);
  const page = await open(phone);
  const told = await page.evaluate(async () => {
    const { VekApi } = core;
    const told: unknown[] = [];
    VekApi.on('AllTaskDoned', () => told.push('all done'));
    VekApi.setAutoRequest(false);
    const held = [1, 2].map((id) => VekApi.invoke('a', { id }, () => told.push('answered')));
    // The false as fourth argument sends this request past the register, so it is answered while
    // the other two are still held. That is why it can be awaited here, and why the register then
    // counts 2.
    await VekApi.invoke('a', { id: 'outside' }, null, false);
    told.push(VekApi.requestTask.length);
    VekApi.startRequest();
    // The second start must not send the held requests again; the list of ids at the end would
    // show them twice.
    VekApi.startRequest();
    await Promise.all(held);
    return [...told, VekApi.requesting];
  });
  // 'all done' stands between the two answers: the register reports itself empty when the last
  // answer is in, but before that request's callback runs. The request outside the register
  // triggers no event.
  expect(told).toEqual([2, 'answered', 'all done', 'answered', null]);
  // Sorted, since the order of arrival doesn't matter here. The ids are texts because the form
  // fields carry them so.
  expect(
    phone
      .requests('a')
      .map(({ id }) => id)
      .sort(),
  ).toEqual(['1', '2', 'outside']);
});

test('a request gives up after its time, unless the edition waits without end', async ({ phone }) => {
  // Takes 300 ms against a limit of 50, so the answer comes only to a caller that ignores the
  // limit.
  phone.answer('slow', () => new Promise((resolve) => setTimeout(resolve, 300, [])));
  phone.answer('UploadFile', () => new Response('', { status: 504 }));
  const ask = () => core.VekApi.invoke('slow', { timeout: 50 });
  const page = await open(phone);
  expect(await page.evaluate(ask)).toMatchObject({ success: false, msg: '网络连接异常,请求超时', unanswered: true });
  expect(await page.evaluate(() => core.VekApi.invoke('upload', { apiAjax: 1, type: 0 }))).toMatchObject({
    success: false,
    msg: '超时(504)',
  });
  // `post` takes the limit from the address record instead of the data, and the session key is
  // passed by hand as a header.
  const byAddress = await page.evaluate(() =>
    core.VekApi.post({ url: '/mobile/api?method=slow', timeout: 50 }, {}, null, null, null, 'json', {
      SessionKey: core.userInfo!.SESSIONKEY!,
    }).then(({ msg }) => msg),
  );
  expect(byAddress).toBe('网络连接异常,请求超时');
  expect(await (await open(phone, { edition: 'tkw' })).evaluate(ask)).toMatchObject({ success: true });
  // Requests that timed out still reached the server and count. The empty records show that
  // `timeout` is used by the page and not sent along.
  expect(phone.requests('slow')).toEqual([{}, {}, {}]);
});

test('testers see a failed request at once and in the history; nobody else does', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(async () => {
    // B001 fails before the debug setting is made and B002 after it, so only the second may show
    // up in the dialog and the history.
    await core.VekApi.invokeOld('B001');
    core.VekApi.customSettings = { debug: '3' };
    await core.VekApi.invokeOld('B002');
  });
  const dialog = await phone.page('html/UI/transparent_pop');
  await expect(dialog.getByRole('dialog')).toContainText('未找到业务配置文件！[B002]');
  expect(phone.backoffice.faults.splice(0)).toHaveLength(2);
  expect(phone.top.frames().filter((frame) => frame.url().includes('transparent_pop'))).toHaveLength(1);
  // An array must match in length too, so this also proves that B001 was left out.
  expect(await page.evaluate(() => core.VekApi.invokeHistory().items)).toMatchObject([
    { params: { method_id: 'B002' }, success: false, status: -1, msg: '未找到业务配置文件！[B002]' },
  ]);
});

test('local files are uploaded by the phone itself', async ({ phone }) => {
  phone.answer('UploadFile', ({ params, files }) => [params.type, ...files.map(({ field, content }) => field + content)]);
  const page = await open(phone);
  const result = await page.evaluate(async () => {
    await device.files.write('fs://note.txt', '内容');
    return core.VekApi.invoke('upload', { apiAjax: 1, type: 'note', files: { file: 'fs://note.txt' } });
  });
  expect(result).toMatchObject({ success: true, data: { obj: ['note', 'file内容'] } });
});

test('editions have their own words and settings', async ({ phone }) => {
  const keys = ['YAN_SE', 'JI_FEN', 'FA_YOU_HUI_QUAN'];
  for (const [edition, words, showSave] of [
    ['base', ['颜色', '积分', undefined], true],
    ['ruvo', ['规格1', '积分', undefined], true],
    ['tarvon', ['颜色', '返利', '发红包'], false],
  ] as const) {
    const page = await open(phone, { edition });
    expect.soft(await page.evaluate((asked) => asked.map((key) => core.Lang.get(key)), keys), edition).toEqual(words);
    expect.soft(await page.evaluate(() => getCustomPhotoBrowserSettings?.().showSave), edition).toBe(showSave);
  }
  const tarvon = await open(phone, { edition: 'tarvon' });
  // The edition's word must reach the menu as well, in the item's text and in the title of the
  // page it opens.
  expect(await tarvon.evaluate(() => core.Menu.getInfo('C1CC0086'))).toMatchObject({
    itemText: '发红包',
    win_params: { title: '发红包', content: expect.stringContaining('html/') },
  });
});

test('who asks for a script that is on its way waits for it too', async ({ phone }) => {
  const page = await open(phone);
  // Both calls start together, so the second finds the script already requested but not yet run.
  // If it returned at once, `typeof` would give 'undefined' for it.
  const found = await page.evaluate(() =>
    Promise.all(
      [1, 2].map(async () => {
        await core.Brel.loadScript(['script/none.js', 'script/site_data_address.js']);
        return typeof arrCity;
      }),
    ),
  );
  expect(found).toEqual(['object', 'object']);
});

test('an expired session is told to all pages', async ({ phone }) => {
  const page = await open(phone, { user: null });
  // The listener is registered before the request goes out, so the event can't be missed. Both
  // must arrive, otherwise `evaluate` never returns and the test times out.
  const [event, result] = await page.evaluate(() =>
    Promise.all([
      new Promise((resolve) => device.events.on('userLogInvalid', () => resolve('told'))),
      core.VekApi.invoke('keloBrelService.service.user.QueryDepotClerksubService', { user_id: '3001' }),
    ]),
  );
  expect([event, result.msg]).toEqual(['told', '登录信息已失效，请重新登录']);
});
