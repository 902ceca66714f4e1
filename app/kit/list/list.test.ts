import type { Frame } from '@playwright/test';
import { Refusal } from '../../../backoffice';
import { expect, test } from '../../../tools/testing';

const service = 'MiraBrelService.Vip.QueryVipListService';
const scrollDown = (page: Frame) => page.evaluate(() => window.scrollTo(0, document.body.scrollHeight));
const rows = (page: Frame) => page.locator('.vektabcontent.active .row');

test('a list loads on as it is scrolled, and a tap gets the row’s own record', async ({ phone }) => {
  const members = phone.backoffice.db.members;
  members.length = 45;
  members[44].name = '<b>末位</b>';
  phone.answer(service, (ask) => ask.page(members.map((member) => ({ vip_id: member.id, vip_name: member.name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  await page.getByPlaceholder('姓名').fill('还没搜');
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(45);
  await rows(page).last().getByText('<b>末位</b> <您好>').click();
  await expect(page.locator('#opened')).toHaveText(`${members[44].id} <b>末位</b>`);
  expect(phone.requests(service).map((query) => query.pageindex + query.check_name)).toEqual(['1', '2', '3']);
});

test('only the answer to the latest search and order is drawn', async ({ phone }) => {
  const waiting: Record<string, () => void> = {};
  phone.answer(service, async (ask) => {
    const name = ask.text('check_name') || ask.text('order_column');
    await new Promise<void>((resolve) => (waiting[name] = resolve));
    return { data: [{ vip_id: name, vip_name: name }], total: 1 };
  });
  const page = await phone.open('html/trial/members');
  await expect.poll(() => Object.keys(waiting)).toEqual(['2']);
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await page.getByPlaceholder('姓名').fill('林');
  await page.getByPlaceholder('姓名').press('Enter');
  await expect.poll(() => Object.keys(waiting)).toEqual(['2', '3', '林']);
  for (const name of ['林', '2', '3']) waiting[name]();
  await expect(rows(page)).toHaveText(/^\s*林\s/);
  await page.waitForTimeout(100);
  await expect(rows(page)).toHaveText(/^\s*林\s/);
});

test('each tab keeps its list, and loads anew when the filters have changed meanwhile', async ({ phone }) => {
  const page = await phone.open('html/trial/members');
  const asked = () => phone.requests(service).map((query) => `${query.select_type}/${query.order_column}`);
  await expect(rows(page)).toHaveCount(20);
  await page.getByText('新会员').click();
  await expect.poll(asked).toEqual(['/2', '1/2']);
  await page.getByText('全部').click();
  await expect(rows(page)).toHaveCount(20);
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await expect.poll(asked).toEqual(['/2', '1/2', '/3']);
  await page.getByText('新会员').click();
  await expect.poll(asked).toEqual(['/2', '1/2', '/3', '1/3']);

  await phone.pull();
  await expect.poll(asked).toEqual(['/2', '1/2', '/3', '1/3', '1/3']);
});

test('a failure says why and can be tried again, on the first page and further down', async ({ phone }) => {
  let isBroken = true;
  phone.answer(service, (ask) => {
    if (isBroken) throw new Refusal('会员库维护中');
    return ask.page(Array.from({ length: 30 }, (_, at) => ({ vip_id: at, vip_name: `会员${at}` })));
  });
  const page = await phone.open('html/trial/members');
  await expect(page.locator('.nodata.failed')).toContainText('会员库维护中');
  isBroken = false;
  await page.getByRole('button', { name: '重试' }).click();
  await expect(rows(page)).toHaveCount(20);
  isBroken = true;
  await scrollDown(page);
  await expect(page.locator('.load-more')).toContainText('会员库维护中');
  isBroken = false;
  await page.getByRole('button', { name: '重试' }).click();
  await expect(rows(page)).toHaveCount(30);
  await expect(page.locator('.load-more')).toHaveCount(0);

  phone.answer(service, (ask) => ask.page([]));
  await page.evaluate(() => core.Vek.eval('sort')('3'));
  await expect(page.locator('.vektabcontent.active .nodata')).toHaveText('暂无数据');
});

test('a list that is pulled down without a network keeps its rows', async ({ phone }) => {
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await phone.network('lost');
  await phone.pull();
  await expect(phone.top.getByText('网络异常')).toBeVisible();
  await expect(rows(page)).toHaveCount(20);
});

test('a pane that is opened late asks with the choices of that moment', async ({ phone }) => {
  phone.answer('trial.Rows', () => []);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    core.$('.list').addClass('dn');
    kit.list({ service: 'trial.Rows', query: ({ sort }) => sort });
  });
  await page.locator('.order-item', { hasText: '日期' }).click();
  await page.evaluate(() => void core.$('.list').removeClass('dn'));
  await expect.poll(() => phone.requests('trial.Rows')).toEqual([{ by: 'day', raise: '1' }]);
});

test('a list that is made again takes the place of the former', async ({ phone }) => {
  phone.answer('trial.Rows', (ask) => [{ name: ask.text('name') + ask.text('by') }]);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    for (const name of ['旧', '新']) kit.list({ service: 'trial.Rows', query: ({ sort }) => ({ name, by: sort.by }) });
  });
  await expect(page.locator('.row')).toHaveText(['新sum']);
  await page.locator('.order-item', { hasText: '日期' }).click();
  await expect(page.locator('.row')).toHaveText(['新day']);
  expect(phone.requests('trial.Rows')).toHaveLength(3);
});

test('a list without a total goes on past a null row, and after its last row was drawn anew', async ({ phone }) => {
  const all = Array.from({ length: 45 }, (_, at) => (at === 3 ? null : { name: at }));
  phone.answer('trial.Rows', (ask) => all.slice(ask.number('from')).slice(0, 40));
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => {
    const made = kit.list({
      service: 'trial.Rows',
      pageSize: 40,
      query: ({ start }) => ({ from: start }),
      loaded: ({ rows: records }) => made.update(records.at(-1)!, { name: '已读' }),
    });
  });
  await expect(page.locator('.row')).toHaveCount(39);
  await scrollDown(page);
  await page.locator('.row').last().scrollIntoViewIfNeeded();
  await expect(page.locator('.row')).toHaveCount(44);
});

test('who has scrolled down keeps her place when the list is asked for anew', async ({ phone }) => {
  const names = Array.from({ length: 60 }, (_, at) => `会员${at}`);
  phone.answer(service, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  await rows(page).nth(22).scrollIntoViewIfNeeded();
  const place = () => rows(page).nth(22).boundingBox();
  const before = await place();

  names[22] = '改名了';
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect(rows(page).nth(22)).toContainText('改名了');
  await expect(rows(page)).toHaveCount(40);
  expect(await place()).toEqual(before);
  expect(phone.requests(service).map(({ pageindex }) => pageindex)).toEqual(['1', '2', '1', '2']);
});

test('a list that is asked for anew keeps the place of who scrolls on meanwhile', async ({ phone }) => {
  const names = Array.from({ length: 60 }, (_, at) => `会员${at}`);
  phone.answer(service, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: name }))));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  const holdNew = (which: () => boolean) =>
    phone.hold(service, which, (ask) => ask.page(names.map((name) => ({ vip_id: name, vip_name: `新${name}` }))));
  let isFirst = true;
  const releaseFirst = holdNew(() => isFirst);
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect.poll(() => phone.requests(service).length).toBe(2);
  isFirst = false;
  for (const count of [40, 60]) {
    await scrollDown(page);
    await expect(rows(page)).toHaveCount(count);
  }
  const place = await page.evaluate(() => window.scrollY);
  const releaseOthers = holdNew(() => true);
  releaseFirst();
  await expect
    .poll(() =>
      phone
        .requests(service)
        .map(({ pageindex }) => pageindex)
        .join(''),
    )
    .toBe('112323');
  await expect(rows(page)).toHaveCount(60);
  releaseOthers();
  await expect(rows(page).first()).toContainText('新会员0');
  await expect(rows(page)).toHaveCount(60);
  expect(await page.evaluate(() => window.scrollY)).toBe(place);
});

test('a long list that is empty when it is asked for anew says so once', async ({ phone }) => {
  const members = Array.from({ length: 40 }, (_, at) => ({ vip_id: at, vip_name: `会员${at}` }));
  phone.answer(service, (ask) => ask.page(members));
  const page = await phone.open('html/trial/members');
  await expect(rows(page)).toHaveCount(20);
  await scrollDown(page);
  await expect(rows(page)).toHaveCount(40);
  members.length = 0;
  await page.evaluate(() => core.Vek.eval('refresh')());
  await expect(page.locator('.vektabcontent.active .nodata')).toHaveText(['暂无数据']);
});
