/*
 * Runs lists and a record against made-up services in a page, and checks which rows show and which
 * requests were sent. A test sets a service's answer with `phone.answer` before a list asks for
 * it, then calls `kit` inside the page. Functions given to `page.evaluate` run there and see
 * nothing of the test but their arguments. The 28 rows of `all` are shared, so a test that changes
 * one works on a copy.
 */
import { expect, tapAgain, test } from '../../../tools/testing';

const all = Array.from({ length: 28 }, (_, at) => ({ name: `第${at + 1}行` }));
const json = (body: unknown) => Response.json(body);

/** Each form of reply: its name, a service that sends it, and the function that wraps one page of rows. */
const shapes: [shape: string, service: string, wrap: (rows: object[]) => unknown][] = [
  ['rows with their total', 'trial.Rows', (data) => ({ data, total: 28 })],
  ['a JSON text', 'trial.Rows', (data) => JSON.stringify({ data, total: 28 })],
  ['a bare list without a total', 'mira-service-trial/rows', (data) => data],
  ['v1, counted in the first row', 'miraTrialService.Rows', (data) => ({ v1: data.map((row) => ({ ...row, querycount: 28 })) })],
  ['the obj of an old code', 'BTRY', (data) => ({ data, total: 28 })],
  ['datas, with a gap in it', 'trial.Rows', (data) => ({ datas: [null, ...data], total: 28 })],
];

for (const [shape, service, wrap] of shapes) {
  test(`a list reads ${shape} to its last page, and sends only its query`, async ({ phone }) => {
    // The ranges are 0 to 20 and 20 to 40, so of 28 rows the second page brings the last 8.
    phone.answer(service, (ask) => wrap(all.slice(ask.number('start'), ask.number('end'))));
    const page = await phone.open('html/trial/kit');
    await page.evaluate((name) => void kit.list({ service: name, query: ({ start, end }) => ({ start, end }) }), service);
    await expect(page.locator('.row').first()).toHaveText('第1行');
    for (const count of [20, 28])
      await page
        .locator('.row')
        .nth(count - 1)
        .scrollIntoViewIfNeeded();
    // Gives a needless third request the time to be sent, so that the check of the requests below
    // would find it.
    await page.waitForTimeout(200);
    await expect(page.locator('.row')).toHaveCount(28);
    expect(phone.requests(service).map((sent) => Object.entries(sent).join())).toEqual(['start,0,end,20', 'start,20,end,40']);
  });
}

test('a single row without a list around it is a row', async ({ phone }) => {
  let reply: object;
  phone.answer('trial.Rows', () => reply);
  const page = await phone.open('html/trial/kit');
  // The row's own empty `lines` must not be taken for the list of rows, or the page would say that
  // there is no data.
  const row = { name: '只有一行', lines: [] };
  const one = [{ data: row }, { data: { data: row, total: 1 } }];
  const none = [
    { data: { total: 0 } },
    { data: { data: {}, total: 0 } },
    { data: { data: { total: 0 } } },
    { data: null, total: 0 },
  ];
  for (const [replies, shown] of [
    [one, '只有一行'],
    [none, '暂无数据'],
  ] as const) {
    // Assigns the outer `reply`, which the service reads at the time of a request. So one service
    // gives six answers in turn, two with a row and four without.
    for (reply of replies) {
      for (const query of [{}, { pageIndex: 1, pageSize: 20 }]) {
        await page.evaluate((params) => void kit.list({ service: 'trial.Rows', query: params }), query);
        await expect(page.locator('.list'), JSON.stringify([reply, query])).toHaveText(shown);
      }
    }
  }
});

test('an answer without any data is an empty list, in every call form', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  for (const service of ['trial.Rows', 'miraTrialService.Rows', 'mira-service-trial/rows', 'BTRY']) {
    phone.answer(service, () => json({ data: null }));
    for (const query of [{}, { pageIndex: 1, pageSize: 20 }]) {
      await page.evaluate((options) => void kit.list(options), { service, query });
      await expect(page.locator('.list'), service).toHaveText('暂无数据');
    }
  }
});

test('rows in an unknown place are an error, not an empty list; an empty reply is a failure', async ({ phone }) => {
  phone.answer('trial.Rows', () => ({ itemList: all }));
  const page = await phone.open('html/trial/kit');
  const error = await page.evaluate(
    () =>
      new Promise<string>((done) => {
        // Must be replaced before the list is made, so that the error which the list reports comes
        // back as the promise's value.
        window.reportError = (reported) => done(reported.message);
        kit.list({ service: 'trial.Rows' });
      }),
  );
  expect(error).toContain('data.itemList');
  await expect(page.locator('.nodata.failed')).toBeVisible();

  await page.evaluate(() => void kit.list({ service: 'trial.Rows', rows: ({ data }) => data.itemList }));
  await expect(page.locator('.row')).toHaveCount(28);

  phone.answer('trial.Rows', () => json(null));
  await page.evaluate(() => void kit.list({ service: 'trial.Rows' }));
  await expect(page.locator('.nodata.failed')).toBeVisible();
});

test('tabs, sort heads and dates ask anew, as far as the query reads them', async ({ phone }) => {
  phone.answer('trial.Rows', () => []);
  phone.answer('trial.Sum', () => ({ name: '合计' }));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    kit.list({
      service: 'trial.Rows',
      tabs: { 待办: 1, 已办: 0 },
      query: ({ tab, sort }) => ({ asked: `${tab} ${sort.by} ${sort.raise}` }),
    });
    kit.record({ service: 'trial.Sum', at: '#text', row: 'row', query: ({ dates }) => ({ asked: dates.type }) });
  });
  const asked = (service: string) => phone.requests(service).map((sent) => sent.asked);
  // The second tap on 已办 repeats the request, 金额 turns `raise` from 1 to 0, and 日期 sorts by day.
  // 本周 changes only the dates, which the list's query doesn't read, so five taps add four requests
  // to the first one.
  for (const label of ['已办', '已办', '金额', '本周', '日期']) {
    await expect(page.locator('.list .nodata')).toBeVisible();
    await tapAgain(page.getByText(label));
  }
  // A tap on the open tab asks again.
  await expect.poll(() => asked('trial.Rows')).toEqual(['1 sum 1', '0 sum 1', '0 sum 1', '0 sum 0', '0 day 1']);
  // The record's query reads nothing but the dates, so only 本周 makes it ask again, with type 2
  // after 1.
  expect(asked('trial.Sum')).toEqual(['1', '2']);
});

test('a tap on the open tab leads to its top and reads it anew, and a failure takes nothing away', async ({ phone }) => {
  const rows = structuredClone(all);
  phone.answer('trial.Rows', () => rows);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => void kit.list({ service: 'trial.Rows', tabs: { 待办: 1, 已办: 0 }, query: ({ tab }) => ({ tab }) }));
  await expect(page.locator('.row')).toHaveCount(28);
  await page.evaluate(() => window.scrollTo(0, 300));
  rows[0]!.name = '新的一行';
  // Clicks from inside the page, since Playwright's own click may scroll to the tab first, and the
  // position 0 below would then prove nothing.
  const tap = () => page.getByText('待办').evaluate((tab: HTMLElement) => tab.click());
  await tap();
  await expect(page.locator('.row').first()).toHaveText('新的一行');
  expect(await page.evaluate(() => window.scrollY)).toBe(0);
  phone.refuse('trial.Rows', '系统繁忙');
  await tap();
  await phone.expectToast('系统繁忙');
  await expect(page.locator('.row')).toHaveCount(28);
});

test('one row is drawn anew in its place', async ({ phone }) => {
  phone.answer('trial.Rows', () => all.slice(0, 3));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    // `loaded` uses the result of the very call it is passed to. This works because the rows come
    // after `kit.list` has returned and `rows` is set.
    const rows = kit.list({ service: 'trial.Rows', loaded: () => rows.update(rows.records()[1], { name: '改' }) });
  });
  await expect(page.locator('.row')).toHaveText(['第1行', '改', '第3行']);
});
