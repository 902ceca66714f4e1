/*
 * Drives two store pickers in a browser and compares what they hand back with the requests and
 * records of the test backoffice. `ask` opens the picker of `chooseDepotV2` and returns its
 * pending answer with the list's frame and the window around it, where 确定 is tapped. A test must
 * keep that answer pending, tap, and only then await it. The last two tests open `depot_selected`
 * themselves and wait for its event `doDepotSelected`.
 */
import type { Frame } from '@playwright/test';
import { expect, tapAgain, tapBar, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const storeService = 'MiraBrelService.depot.CheckUserBandingDepotService';

/**
 * The pending answer travels inside an object on purpose. An async function that returned the bare
 * promise would be awaited through to the answer, and the test would hang before it could tap
 * anything.
 */
async function ask(phone: TestPhone, options: object = {}) {
  const page = await phone.open('html/trial/openers', { user: 'office' });
  // A promise resolves with one value, so the callback's two arguments are packed into one object.
  const answer = page.evaluate(
    (given) => new Promise((resolve) => void core.Brel.chooseDepotV2(given, (filter, stores) => resolve({ filter, stores }))),
    options,
  );
  const list = await phone.page('html/UI/depot_selected_v2');
  return { answer, list, window: await phone.page('base') };
}

async function search(list: Frame, text: string): Promise<void> {
  await list.locator('.ipt').pressSequentially(text);
  await list.locator('.ipt').press('Enter');
}

test('a report is about the stores that the filters leave, or about some of them', async ({ phone }) => {
  const { answer, list, window } = await ask(phone);
  await list.getByText('公司', { exact: true }).click();
  const companies = await phone.page('html/UI/depot_selected_v2_company');
  await search(companies, '成都');
  // Waits until the search has left one company, because 全选 tapped on the earlier, longer list
  // could mark others too.
  await expect(companies.locator('.row')).toHaveCount(1);
  await companies.getByText('全选').click();
  expect(await phone.windows()).toContain('depotCompany');
  await tapBar(phone, '确定');
  await expect(list.locator('#managed .row')).toHaveCount(3);
  await list.getByText('直营').click();
  await expect(list.locator('#managed .row')).toHaveCount(2);
  await list.getByText('店铺编号').click();
  await list.getByText('店铺编号').click();
  // The request follows the taps with some delay, so the last one is polled until it fits. It has
  // to carry all the choices together: company, kind of store and the sorting after both taps on
  // 店铺编号.
  await expect
    .poll(() => phone.requests(storeService).at(-1))
    .toMatchObject({
      dealer_ids: '12',
      manage_typeId: '1',
      depot_order_column: '3',
      depot_order_type: '0',
    });
  await expect(list.getByText('共 2 家')).toBeVisible();
  await list.getByText('重庆观音桥店').click();
  await window.getByText('确定').click();
  expect(await answer).toEqual({
    filter: { depot_ids: '110', depot_check_name: '', manage_typeId: '1', dealer_ids: '12' },
    stores: {},
  });

  // The opener hands back the last answer, and the search goes through all companies again.
  const again = await ask(phone, { depot_ids: '110', depot_check_name: '', manage_typeId: '1', dealer_ids: '12' });
  await expect(again.list.locator('#managed .row.checked')).toHaveText(/重庆观音桥店/);
  // The count comes from the filter handed in: `dealer_ids` '12' is one company.
  await expect(again.list.getByText('公司 1')).toBeVisible();
  // A search replaces the marked store and the company. '110' and '12' come back empty below, 'hz'
  // takes their place, and only `manage_typeId` '1' survives.
  await search(again.list, 'hz');
  await expect(again.list.locator('#managed .row')).toHaveCount(2);
  await again.window.getByText('确定').click();
  expect(await again.answer).toEqual({
    filter: { depot_ids: '', depot_check_name: 'hz', manage_typeId: '1', dealer_ids: '' },
    stores: {},
  });
});

test('all favourites are those that the person has, not only those that are listed', async ({ phone }) => {
  const { db } = phone.backoffice;
  const { id } = db.users.find(({ code }) => code === 'office')!;
  // Ids run from '2001' to '2120' while names count from 0, so 收藏店1 is store '2002', the one that
  // is absent from the final answer.
  const ids = Array.from({ length: 120 }, (_, at) => String(2001 + at));
  db.stores.push(
    ...ids.map((store, at) => ({ ...db.stores[0], id: store, code: `F${at}`, name: `收藏店${at}`, favouriteOf: [id] })),
  );
  const { answer, list, window } = await ask(phone);
  await list.getByText('我收藏的').click();
  await expect(list.getByText('共 120 家')).toBeVisible();
  // The exact match matters: 收藏店1 is also the beginning of 收藏店10 and 收藏店100, and a click on
  // several matches fails.
  await list
    .locator('#favourites .row')
    .filter({ has: list.getByText('收藏店1', { exact: true }) })
    .getByLabel('收藏')
    .click();
  // This waits for the change to arrive. The check of the database after it looks only once and
  // could otherwise run too early.
  await expect(list.getByText('共 119 家')).toBeVisible();
  expect(db.stores.find(({ name }) => name === '收藏店1')!.favouriteOf).toEqual([]);
  await window.getByText('确定').click();
  const { filter } = (await answer) as { filter: Record<string, string> };
  expect(filter.depot_ids.split(',')).toEqual(ids.filter((store) => store !== '2002'));
});

test('a star whose answer is lost shows what the server has', async ({ phone }) => {
  const { answer, list, window } = await ask(phone);
  const star = list.locator('#managed .row', { hasText: '杭州城西店' }).getByLabel('收藏');
  // Picks the look opposite to the present one, since the server does carry out the change and
  // only its answer is lost. The `$` is needed because 'icon-star-on' contains 'icon-star' as
  // well.
  const look = (await star.getAttribute('class'))!.includes('icon-star-on') ? /icon-star$/ : /icon-star-on/;
  phone.lose('MiraBrelService.depot.UpdateDepotCollectionStatusService', 'answer');
  await star.click();
  await phone.expectToast('没有收到答复，可能已经成功');
  await expect(star).toHaveClass(look);
  await tapAgain(window.getByText('确定'));
  await answer;
});

test('one store comes back with its name, and has to be chosen', async ({ phone }) => {
  const { answer, list, window } = await ask(phone, { single: '1' });
  await expect(list.locator('#managed .row')).toHaveCount(12);
  // Nothing is marked yet, so this tap must bring the toast and leave `answer` pending for the
  // later one.
  await window.getByText('确定').click();
  await expect(phone.top.getByText('请选择店铺')).toBeVisible();
  await list.getByText('杭州城西店').click();
  // The second tap moves the mark instead of adding one: the answer names '104' alone, without
  // 杭州城西店.
  await list.getByText('上海静安店').click();
  await tapAgain(window.getByText('确定'));
  const expected = { filter: { depot_ids: '104' }, stores: { depot_names: '上海静安店', depot_user_ids: 'SH01' } };
  expect(await answer).toMatchObject(expected);

  const again = await ask(phone, { single: '1', depot_ids: '104' });
  await expect(again.list.locator('#managed .row.checked')).toHaveText(/上海静安店/);
  await again.window.getByText('确定').click();
  expect(await again.answer).toMatchObject(expected);
});

test('stores are marked one by one or with their whole city', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { user: 'supervisor' });
  const answers = [];
  // Each list of steps belongs to the expected answer at the same position, so both arrays have to
  // be changed together. The picker is opened afresh for each round.
  for (const steps of [
    [],
    ['杭州', '店铺', '杭州城西店', '上海'],
    ['全部', '店铺', '杭州城西店', '杭州'],
    ['杭州', '杭州'],
    ['杭州', '我管理的'],
  ]) {
    const answer = page.evaluate(() =>
      core.VekApiUI.ask({
        url: 'base',
        name: 'depot_selected',
        inWindow: true,
        eventName: 'doDepotSelected',
        params: {
          title: '筛选',
          content: 'html/UI/depot_selected',
          showAll: '0',
          footer_file: 'html/templates/ui_depot_selected_footer',
        },
      }),
    );
    const list = await phone.page('html/UI/depot_selected');
    // A text like 杭州 may stand in a city and in a store's name, and Playwright refuses to click on
    // several matches, hence `first`.
    for (const step of steps) await list.getByText(step).first().click();
    await tapBar(phone, '确定');
    answers.push((await answer).depotObj);
  }
  // Marks of a city and of its stores exclude each other. In the second round the store '102'
  // displaces its city 杭州, and 上海 is added as '021'. In the third the city '0571' displaces the
  // store. Tapping 杭州 twice removes the mark but leaves `filter_type` at 3, and 我管理的 drops the
  // marks and returns it to 1.
  expect(answers).toEqual([
    { cityCodeArray: [], depotIdArray: [], checkName: '', filter_type: 1 },
    { cityCodeArray: ['021'], depotIdArray: ['102'], checkName: '', filter_type: 3 },
    { cityCodeArray: ['0571'], depotIdArray: [], checkName: '', filter_type: 4 },
    { cityCodeArray: [], depotIdArray: [], checkName: '', filter_type: 3 },
    { cityCodeArray: [], depotIdArray: [], checkName: '', filter_type: 1 },
  ]);
});

test('without a kind of stores to offer, cities are searched for, and the page has its own button', async ({ phone }) => {
  const page = await phone.open('html/trial/openers', { user: 'supervisor' });
  const answer = page.evaluate(() => {
    core.VekApiUI.openWindow('base', 'depot_selected', { title: '筛选', content: 'html/UI/depot_selected' });
    return core.VekApiUI.oneEvent('doDepotSelected');
  });
  const list = await phone.page('html/UI/depot_selected');
  // The blanks and small letters are deliberate: ' hz ' has to become 'HZ' in the field, in the
  // request and in the answer.
  await search(list, ' hz ');
  await expect(list.locator('.ipt')).toHaveValue('HZ');
  await list.getByText('杭州').click();
  await list.getByText('确定').click();
  expect(await answer).toEqual({ depotObj: { cityCodeArray: ['0571'], depotIdArray: [], checkName: 'HZ', filter_type: 3 } });
  // Matching against an array also compares its length, so exactly one request may have been sent,
  // although the text was typed key by key.
  expect(phone.requests('com.kelo.service.check.QueryDepotListService')).toMatchObject([{ checkName: 'HZ', type: '1' }]);
});
