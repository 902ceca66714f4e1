/*
 * Tests the home tab, its folders and side menus as a person uses them on a simulated phone. A
 * test can first replace a service's answer with `phone.answer`, then opens a page, taps through
 * it and checks both what the page shows and which requests reached the service. Answers have to
 * be replaced before the step that makes the page ask, because the page loads its parts as soon as
 * it is ready. Most taps lead to a window named `base`, whose `device.page` tells which content
 * and params were handed over.
 */
import { day } from '../../backoffice/server/days';
import { choose, expect, tapAgain, test } from '../../tools/testing';

/**
 * Callbacks given to `evaluate` run inside the page, where `core` is a global. This declares its
 * type only, so test code outside such callbacks can't call it.
 */
declare const core: typeof import('core');

/**
 * The service names are keys for both `phone.answer` and `phone.requests`, so they have to match
 * exactly what the pages ask for.
 */
const figures = 'com.kelo.app.service.quota.QueryClerkQuotaSumService';
const grants = 'mira-service-mobile/api/mobile/menugroup/app/query/menu';
const roles = 'keloBrelService.service.menu.PeopleRoleQueryService';
const shopOfStore = 'keloBrelService.service.wechatshop.QueryDepotVipUrlService';
const store = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_DepotPartialMessage';
/**
 * `more` is spread last and so overrides the defaults: a folder passes `storeType: -1` and its own
 * `groupId`.
 */
const menu = (storeId: string, more = {}) => ({ storeId, storeType: 0, groupId: '1', ...more });

test('a clerk sees who he is, where he works and what he has sold', async ({ phone }) => {
  const home = await phone.open('html/index_my');
  for (const text of ['林静怡', '店员', '杭州湖滨路店']) await expect(home.locator('[part="user"]')).toContainText(text);
  await expect(home.locator('[part="weather"]')).toContainText('今天');
  await expect(home.locator('.sales .figure')).toContainText(/\d元/);
  // The first load asks each of these services exactly once. A part that is loaded twice fails
  // here, even if the page looks right.
  for (const service of [roles, store, figures, grants]) expect(phone.requests(service), service).toHaveLength(1);

  await home.getByText('本店业绩').click();
  const year = String(new Date().getFullYear());
  // The week is checked by its pattern only, since it depends on the day of the run:
  // 23(06.02~06.08) would pass. The year has to be the current one.
  for (const [period, window, date] of [
    ['本周', 'sales_week', expect.stringMatching(/^\d\d\(\d\d\.\d\d~\d\d\.\d\d\)$/)],
    ['本年', 'sales_year', year],
  ] as const) {
    await home.getByText(period, { exact: true }).click();
    await home.locator('.sales .figure').click();
    expect(await (await phone.page('base')).evaluate(() => device.page)).toMatchObject({
      window,
      params: { date, role_id: '1' },
    });
    // The shell covers the home tab, so it has to be closed before the next round can tap a
    // period.
    await phone.back();
  }
  // The period tapped last, 本年, is still in force, which explains `date_type` 5 together with the
  // year.
  expect(phone.requests(figures).at(-1)).toMatchObject({ role_id: '1', date_type: '5', year, depot_id: '101' });

  await home.getByText('全渠道').click();
  // The tap only starts the request, so the last request is polled until it is the one for role 3.
  await expect.poll(() => phone.requests(figures).at(-1)).toMatchObject({ role_id: '3' });
  await home.locator('.sales .figure').click();
  // With all channels chosen, the same tap on the figure leads to another window, but the chosen
  // year goes along.
  expect(await (await phone.page('base')).evaluate(() => device.page)).toMatchObject({
    window: 'channel_performance',
    params: { title: '年目标明细', roleId: '1', dateType: '5', date: year },
  });
});

test('sales are read again when the person comes back', async ({ phone }) => {
  // The clock has to be replaced before the page opens, so that the page notes its loading time by
  // the clock that is moved later.
  await phone.top.clock.install();
  const home = await phone.open('html/index_my');
  await home.locator('.sales .figure').click();
  await phone.page('base');
  // Coming back within 3000 ms of the last load doesn't load the sales again. A minute is well
  // past that pause.
  await phone.top.clock.fastForward(60_000);
  // The answer changes while the shell covers the tab, so 4,321 can come only from a new request.
  phone.answer(figures, () => ({ bill_ssum: 4321 }));
  await phone.back();
  await expect(home.getByText('4,321').first()).toBeVisible();
});

test('sales that could not be read do not look like none', async ({ phone }) => {
  // The failing answer has to be set before the page opens, since the page asks for the sales at
  // once.
  phone.answer(figures, () => new Response('', { status: 502 }));
  const home = await phone.open('html/index_my', { user: 'manager' });
  await expect(home.getByText('没有读到业绩')).toBeVisible();
  // The figure has to be absent from the markup, not just hidden: a 0 would read as a day without
  // sales.
  await expect(home.locator('.figure')).toHaveCount(0);

  // The sold amount comes as a string and the target as a number. 1000 less 999.6 leaves 0.4, so a
  // target that is only just missed must neither be rounded up to 1,000 nor count as reached.
  phone.answer(figures, () => ({ bill_ssum: '999.6', plan_sums: 1000, percents: 99.96 }));
  await home.getByText('重试').click();
  await expect(home.locator('.sales')).toContainText(/999.6元\s*目标 1,000还差 0.4/);
});

test('the weather is that of the place where the phone is, or of Guangzhou', async ({ phone }) => {
  const found = await phone.open('html/index_my');
  await expect(found.locator('[part="date"]')).toContainText('杭州');
  await expect(found.locator('.weather')).toHaveText([/今天/, /明天/]);

  // Without a position the lookup fails. The page is opened anew to run its date and weather parts
  // again, and the city changes from 杭州 to 广州.
  await phone.top.evaluate(() => window.phone!.simulated.position(null));
  const lost = await phone.open('html/index_my');
  await phone.expectToast('获取位置信息失败');
  await expect(lost.locator('[part="date"]')).toContainText('广州');
  // The failure isn't told over the page in which the clerk works by then.
  await lost.locator('.sales .figure').click();
  await phone.page('base');
  // Calls the home tab's `showWeather` while the shell lies over it, so the lookup fails a second
  // time, now out of sight.
  await lost.evaluate(() => core.VekApiUI.callFunction('test', '', 'showWeather'));
  expect(await phone.toasts()).toEqual([]);
});

test('head office has no sales of its own', async ({ phone }) => {
  const home = await phone.open('html/index_my', { user: 'office' });
  await expect(home.getByText('总部运营')).toBeVisible();
  await expect(home.getByText('巡店报表')).toBeVisible();
  await expect(home.getByTitle('换店铺')).toHaveCount(0);
  await expect(home.locator('[part="figures"]')).toBeHidden();
  // Hiding the part isn't enough: the request for sales must not be sent either.
  expect(phone.requests(figures)).toHaveLength(0);
});

test('tiles show what is granted and open it under their label', async ({ phone }) => {
  // Covers the kinds of entry a grant can hold: a menu with an alias, plain menus, codes without a
  // tile, a menu with an address of its own, a folder with two menus, and a group whose `item` is
  // null.
  phone.answer(grants, () => [
    {
      groupId: '1',
      groupName: '常用',
      item: [
        menu('C1CC0008', { menuAlianName: '上下班' }),
        menu('C1CC0003'),
        menu('C1CC9999'),
        menu('C1CC0078'),
        menu('C1CC0017', { menugrpUrl: 'https://news.example/' }),
        menu('0', {
          storeType: -1,
          storeName: '资讯',
          menugrpId: '7',
          groupId: '7',
          item: ['0002', '0055'].map((code) => menu(`C1CC${code}`, { groupId: '7' })),
        }),
      ],
    },
    { groupId: '2', groupName: '没有菜单', item: null },
  ]);
  const home = await phone.open('html/index_my');
  // Four of the six entries appear. C1CC9999 and C1CC0078 leave no visible tile, and the alias 上下班
  // stands in place of the usual label of C1CC0008.
  await expect(home.locator('.vek-grid-item-text:visible')).toHaveText(['上下班', '查价格', '公司公告', '资讯']);
  // A folder shows the sum of the numbers inside it.
  await expect(home.locator('.menu-num:visible')).toHaveText(['2', '4']);
  await expect(home.getByText('没有菜单')).toHaveCount(0);

  await home.getByText('上下班').click();
  const shell = await phone.page('base');
  // The alias is also the title of the window that the tile opens.
  await expect(shell.locator('[data-type="title"]')).toHaveText('上下班');
  expect(await shell.evaluate(() => device.page)).toMatchObject({ window: 'attendance', params: { menu_id: 'C1CC0008' } });
  await phone.back();
  for (const [label, params] of [
    ['公司公告', { content: 'https://news.example/', keyBackCall: false }],
    ['查价格', { title: '查价格', type: 'ch_price' }],
  ] as const) {
    await home.getByText(label).click();
    // Each tile opens a window with the same name, `base`, so its params are polled until they
    // belong to the latest tap.
    await expect.poll(async () => (await phone.page('base')).evaluate(() => device.page.params)).toMatchObject(params);
    await phone.back();
  }
});

test('menus that are missing are asked for again when the tab is shown, and the cashier button follows its tile', async ({
  phone,
}) => {
  phone.answer(grants, () => []);
  await phone.start();
  const [main, home] = [await phone.page('index'), await phone.page('html/index_my')];
  // Does what the main window does when it shows the tab: `onShowed` asks for the menus without
  // forcing a new request.
  const show = () => main.evaluate(() => core.VekApiUI.callFunction('index', 'myFrame', 'onShowed'));
  await expect(home.getByText('请先让管理员为您分配菜单')).toBeVisible();
  await expect(main.locator('#r-pos')).toBeHidden();

  phone.answer(grants, () => [{ groupId: '1', groupName: '常用', item: [menu('C1CC0006')] }]);
  await show();
  await expect(main.locator('#r-pos')).toBeVisible();
  // Counted once the menus are there. Showing the tab again must not raise this number.
  const asked = phone.requests(grants).length;
  await show();
  // Waits until the page has no task left, so that a request sent late would be counted too.
  await expect.poll(() => home.evaluate(() => core.VekApi.isDoneAllTask())).toBe(true);
  expect(phone.requests(grants)).toHaveLength(asked);
});

test('the own code opens for members to scan, in place of the page of its menu', async ({ phone }) => {
  const home = await phone.open('html/index_my', { edition: 'wum' });
  await home.getByText('我的二维码').click();
  // The image's address carries a link as its code. Only the start of that link is checked.
  expect(await (await phone.page('base')).evaluate(() => device.page)).toMatchObject({
    window: 'userVipCode',
    params: { imagUrl: expect.stringContaining('/BarCodes/Qrcode?code=http'), hideCopy: true },
  });
});

test('the own code that comes late opens over no other tab', async ({ phone }) => {
  // Starts the phone on another page, so that the main window can then be opened under its real
  // name, `index`, and without a transition.
  await phone.open('error/error');
  await phone.top.evaluate(() => window.phone!.open({ name: 'index', url: 'widget://index.html', transition: 'none' }));
  const [main, home] = [await phone.page('index'), await phone.page('html/index_my')];
  // All tabs are loaded.
  await expect(main.locator('#content > *')).toHaveCount(0);
  // Holds back the answer until `release` is called, which leaves time to change tabs while the
  // request is under way.
  const release = phone.hold(shopOfStore);
  await home.getByText('我的二维码', { exact: true }).click();
  await expect.poll(() => phone.requests(shopOfStore)).toHaveLength(1);
  await main.locator('.tabbar').getByText('消息').click();
  await expect(main.locator('.tabbar-item.active')).toHaveText(/消息/);
  // The wait has to begin before `release`, or the response could pass unnoticed.
  const answered = phone.top.waitForResponse('**/api/qr.php**');
  release();
  await answered;
  // By now the late code has been dealt with, so a window that it opened wrongly would already be
  // there.
  await expect.poll(() => home.evaluate(() => core.VekApi.isDoneAllTask())).toBe(true);
  await main.locator('.tabbar').getByText('首页').click();
  await expect(main.locator('.tabbar-item.active')).toHaveText(/首页/);
  // The late answer was dropped without blocking the tile: a new tap on the home tab opens the
  // code.
  await tapAgain(home.getByText('我的二维码', { exact: true }));
  await phone.page('html/user/user_vip_code');
});

test('the tiles of last time are there before the server answers', async ({ phone }) => {
  const first = await phone.open('html/index_my');
  await expect(first.getByText('收银', { exact: true })).toBeVisible();
  // This promise never settles, so the tiles that follow can come only from what the phone has
  // kept.
  phone.answer(grants, () => new Promise(() => {}));
  const next = await phone.open('html/index_my');
  await expect(next.getByText('收银', { exact: true })).toBeVisible();
  // The kept tiles belong to one user. The manager's own menus are still pending, so she must see
  // none rather than the clerk's.
  const other = await phone.open('html/index_my', { user: 'manager' });
  // Waiting for her name makes sure that the count of 0 isn't taken from a page that is still
  // blank.
  await expect(other.getByText('沈佳慧')).toBeVisible();
  await expect(other.locator('.vek-grid-item')).toHaveCount(0);
});

test('menus that come after a change of user are not shown', async ({ phone }) => {
  // Holds a function for each request, in the order of asking, that sends its answer: 0 is the
  // clerk's, 1 the manager's.
  const answers: (() => void)[] = [];
  phone.answer(
    grants,
    ({ user }) =>
      new Promise((resolve) => {
        // The menu depends on the user who asked, so the tile shown tells whose answer won.
        const item = [menu(user.code === 'clerk' ? 'C1CC0008' : 'C1CC0013')];
        answers.push(() => resolve([{ groupId: '1', groupName: '常用', item }]));
      }),
  );
  const home = await phone.open('html/index_my');
  await expect.poll(() => answers.length).toBe(1);
  // Changes the user the way a login does: the new user is stored first, then `onLogin` tells the
  // pages to load again.
  await home.evaluate((user) => {
    core.VekApi.getLoginUser(user);
    core.VekApiUI.sendEvent('onLogin', user);
  }, phone.backoffice.signIn('manager'));
  await expect.poll(() => answers.length).toBe(2);
  // The answers arrive in reverse order. The manager's menus are drawn first, and the clerk's,
  // arriving afterwards, must not replace them.
  answers[1]!();
  await expect(home.getByText('导购管理')).toBeVisible();
  answers[0]!();
  await expect.poll(() => home.evaluate(() => core.VekApi.isDoneAllTask())).toBe(true);
  await expect(home.locator('.vek-grid-item-text:visible')).toHaveText(['导购管理']);
});

test('a clerk changes to another store', async ({ phone }) => {
  const home = await phone.open('html/index_my');
  // The store's name takes taps below its line too.
  await home.getByTitle('换店铺').click({ position: { x: 20, y: 34 } });
  await choose(phone, '杭州城西店');
  await expect(home.locator('[part="user"]')).toContainText('杭州城西店');
  await expect.poll(() => phone.requests(figures).at(-1)).toMatchObject({ depot_id: '102' });
  // The choice also has to reach the stored user, from which other pages take the store.
  await expect
    .poll(() => home.evaluate(() => core.VekApi.getLoginUser().DEPOTINF))
    .toMatchObject({ department_name: '杭州城西店' });
});

test('who helps out in another store is back in her own the next day, once she has finished there', async ({ phone }) => {
  await phone.start();
  const home = await phone.page('html/index_my');
  const storeAsked = () => phone.requests(figures).at(-1)?.depot_id;
  const comeBackAt = (time: string) => phone.top.clock.setFixedTime(new Date(`${day(1)}T${time}`));
  await home.getByTitle('换店铺').click();
  await choose(phone, '杭州城西店');
  await expect.poll(storeAsked).toBe('102');
  await home.locator('.sales .figure').click();
  await phone.page('base');

  // The shell is still the front window, so the return to her own store has to wait, although the
  // sales are loaded again for the new day.
  await comeBackAt('08:59:00');
  // Without this count the check below could read a request from before `resume`, which also had
  // store 102.
  const before = phone.requests(figures).length;
  await phone.top.evaluate(() => window.phone!.events.raise('resume'));
  await expect.poll(() => phone.requests(figures).length).toBeGreaterThan(before);
  expect(storeAsked()).toBe('102');

  // Only two seconds after the last load, which is inside the pause of 3000 ms. The return to her
  // own store must not depend on that pause, so `comeBack` checks the store first.
  await comeBackAt('08:59:02');
  await phone.back();
  await expect(home.locator('[part="user"]')).toContainText('杭州湖滨路店');
  await expect.poll(storeAsked).toBe('101');
});

test('goods that a helper sends leave the store that she has chosen', async ({ phone }) => {
  const home = await phone.open('html/index_my', { edition: 'ruvo' });
  await home.getByTitle('换店铺').click();
  await choose(phone, '杭州城西店');
  await expect(home.locator('[part="user"]')).toContainText('杭州城西店');
  const content = 'html/order/allocation/add';
  // Opens the editor from the home tab, so that it works with the store just chosen there.
  const editor = await phone.opened(content, () =>
    home.evaluate((page) => core.VekApiUI.openWindow('base', 'send', { title: '调拨', content: page }), content),
  );
  const stores = await phone.opened('html/order/allocation/choose_get_depot', () => editor.getByText('收货店铺').click());
  await stores.getByText('[HZ01]').click();
  await expect(editor.getByText('[HZ01]')).toBeVisible();
  await editor.getByText('创建单据').click();
  // This text belongs to the new, still empty document. Once it shows, the transfer has been saved
  // and can be read below.
  await expect(editor.getByText('暂无数据，点击重新获取')).toBeVisible();
  await expect(editor.getByText('[HZ02]')).toBeVisible();
  // The sender is 102, the store chosen on the home tab, and not her own store 101.
  expect(phone.backoffice.db.transfers.at(-1)).toMatchObject({ fromStoreId: '102' });
});

test('a folder shows its menus, then the folders in it', async ({ phone }) => {
  const home = await phone.open('html/index_my', { user: 'manager' });
  await home.getByText('店长事务').click();
  const folder = await phone.page('html/menu/sub_ment');
  await expect(folder.getByText('店铺用户审核')).toBeVisible();
  expect(phone.requests(grants).at(-1)).toMatchObject({ parentId: expect.stringMatching(/^8/) });

  // The folder stands between two menus on purpose. The page has to put 查价格 and 查销售 together
  // first, and the folder with 查库存 after them.
  const inner = { storeType: -1, menugrpId: '9', groupId: '9', storeName: '里面', item: [menu('C1CC0004')] };
  phone.answer(grants, () => [{ groupId: '1', groupName: '', item: [menu('C1CC0003'), inner, menu('C1CC0005')] }]);
  const other = await phone.open('html/menu/sub_ment', { params: { groupId: '1' } });
  await expect(other.locator('.menu-group')).toHaveText([/查价格\s*查销售/, /里面\s*查库存/]);

  phone.answer(grants, () => []);
  await phone.open('html/menu/sub_ment', { params: { groupId: '1' } });
  await expect(phone.top.getByText('该菜单组下没有配置菜单或子分类，请配置')).toBeVisible();
  // A folder with nothing in it closes its own window, which `phone.open` named `test`. That is
  // why the message is looked for at the top level.
  await expect.poll(() => phone.windows()).not.toContain('test');
});

test('the side menus tell the main window what was picked', async ({ phone }) => {
  const listener = await phone.open('html/index_my_text');
  // Keeps the latest event on the listener's `window`, where the test can read it back.
  await listener.evaluate(() => core.VekApiUI.addEventCallback('menu_click', (picked) => Object.assign(window, { picked })));
  const picked = () => listener.evaluate(() => (window as any).picked);

  for (const [page, text, expected] of [
    ['html/index_slide_menu', '批量退货', { winName: 'skuApplyReturn', url: 'html/sku/apply_return', text: '批量退货' }],
    ['html/index_add_menu', '新建会员', { winName: 'vip_add', url: 'html/vip/add', text: '新建会员' }],
  ] as const) {
    // The address also serves as the popover's name, by which `phone.page` and `callFunction` find
    // it below.
    await listener.evaluate((url) => core.VekApiUI.openPopover(url, url, { marginTop: 60 }, 0, 0, 'auto', 'auto'), page);
    const sideMenu = await phone.page(page);
    // The menu is loaded but stays hidden until `doShow` is called.
    await expect(sideMenu.getByText(text)).toBeHidden();
    await listener.evaluate((name) => core.VekApiUI.callFunction('test', name, 'doShow'), page);
    await sideMenu.getByText(text).click();
    await expect.poll(picked).toEqual(expected);
    // A tap beside the menu also sends `menu_click`, with an empty `url`, so a listener has to
    // expect an event that picks nothing.
    await sideMenu.locator('.dialog-mask').click({ position: { x: 180, y: 600 } });
    await expect.poll(picked).toMatchObject({ url: '' });
  }
});

// The nulls stand at every level: among the groups, among a group's menus and as the only row of a
// folder. The tkw edition asks another service, which answers with a flat list and names the rows
// of a folder `ITEMS`.
for (const [edition, service, rows] of [
  ['base', grants, [null, { groupName: '收银', item: [null, menu('C1CC0006'), menu('', { storeType: -1, item: [null] })] }]],
  ['tkw', grants.replace('query/menu', 'query/user/menu'), [null, menu('C1CC0006'), { ITEMS: [null] }]],
] as const) {
  test(`null rows among the menus of ${edition} are passed over`, async ({ phone }) => {
    phone.answer(service, () => rows);
    const home = await phone.open('html/index_my', { edition });
    await expect(home.locator('[menu_id="C1CC0006"]')).toBeVisible();
  });
}

test('a null row before a folder is passed over', async ({ phone }) => {
  // A null comes before the group as well as before the menu in it, so neither first row can be
  // taken for granted.
  phone.answer(grants, () => [null, { item: [null, menu('C1CC0006')] }]);
  const folder = await phone.open('html/menu/sub_ment', { title: '菜单', params: { groupId: '801' } });
  await expect(folder.locator('[menu_id="C1CC0006"]')).toBeVisible();
});

// The second value is another tab's page, used below to let time pass after the home tab has shown
// its message.
for (const [edition, lastTab] of [
  ['base', 'html/index_vip'],
  ['tkw', 'html/user/settings'],
  ['vuq', 'html/vip/vip_manage'],
]) {
  test(`the main window of ${edition} leaves it to the home tab to tell a lost network`, async ({ phone }) => {
    // Asks for the file server's address while the network is still there, then takes the network
    // away before the main window opens.
    await (await phone.open('error/error', { edition })).evaluate(() => core.getFileServerURL());
    await phone.network('lost');
    await phone.open('index', { edition });
    await expect((await phone.page('html/index_my')).getByText('网络异常,请求中断')).toBeVisible();
    // Gives the other tabs 2.5 seconds to report the failure too. None of them may add a toast or
    // a dialog to the home tab's message.
    await (await phone.page(lastTab)).evaluate(() => new Promise((done) => setTimeout(done, 2500)));
    expect(await phone.toasts()).toEqual([]);
    await expect(phone.top.getByRole('alertdialog')).toBeHidden();
  });
}

test('a lost network is told once, and the photo gives way to its placeholder', async ({ phone }) => {
  await phone.open('error/error');
  await phone.network('lost');
  const home = await phone.open('html/index_my');
  await expect(home.getByText('网络异常,请求中断')).toBeVisible();
  // The photo can't be loaded without a network, so its `src` has to change to the placeholder, a
  // png.
  await expect(home.locator('.row-pic img')).toHaveAttribute('src', /\.png$/);
  // Waits by the page's own clock: even on a busy machine a delayed toast would have appeared by then.
  await home.evaluate(() => new Promise((done) => setTimeout(done, 1800)));
  expect(await phone.toasts()).toEqual([]);
});
