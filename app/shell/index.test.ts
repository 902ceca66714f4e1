/*
 * Drives the main window on a simulated phone with a pretend back office, through tabs, title,
 * cart count, menus, login, interrupted payments and what the editions change. A test usually sets
 * the replies with `phone.answer`, opens the window with `openMain`, then calls its functions with
 * `ask` or raises phone events with `send`. Results are read from the window's elements, the list
 * of open windows, the phone's store and the recorded requests. Replies arrive asynchronously, so
 * many checks poll until they hold.
 */
import type { Frame } from '@playwright/test';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** Opens the main window and waits for its tabs. `store` holds texts for the phone's store. */
async function openMain(phone: TestPhone, { edition = 'base', store = {} as Record<string, string> } = {}): Promise<Frame> {
  // Without new messages the tabs show no counts of their own.
  phone.answer('MiraBrelService.Common.QueryUserTaskMenuService', () => []);
  for (const message of phone.backoffice.db.chatMessages) message.read = true;
  // The phone starts on a plain page, so that the store can be filled before the main window opens
  // and reads it.
  await phone.open('error/error', { edition });
  const former = phone.top.frames();
  await phone.top.evaluate(
    ([texts, page]) => {
      for (const [key, text] of Object.entries(texts)) window.phone!.store.set(key, text);
      window.phone!.open({ name: 'index', url: `widget://${page}.html`, transition: 'none' });
      // Closes the starting page only after `index` has been opened. The tests rely on `index`
      // being the only window at first.
      for (const name of window.phone!.windows.names()) if (name !== 'index') window.phone!.windows.close(name);
    },
    [store, edition === 'tkw' ? 'index_tkw' : 'index'] as const,
  );
  const main = await phone.page('index', former);
  await expect(main.locator('.tabbar')).toBeVisible();
  await expect(main.locator('#content .loading')).toHaveCount(0, { timeout: 15_000 });
  return main;
}

/** Calls a function of the main window, as the pages in its tabs do. */
const ask = (main: Frame, name: string, ...args: unknown[]) =>
  main.evaluate(([method, data]) => core.VekApiUI.callFunction('index', '', method, data), [name, args] as const);
/**
 * The payload is wrapped in `data`, and the main window's listeners get it from there.
 */
const send = (phone: TestPhone, name: string, data?: unknown) =>
  phone.top.evaluate(([event, extra]) => window.phone!.events.send(event, { data: extra }), [name, data] as const);
const stored = (phone: TestPhone, key: string) => phone.top.evaluate((name) => window.phone!.store.get(name), key);

// Counts above 99 are shortened to 99+, a text such as 12条 is cut to its number, and negative or
// empty values clear the badge.
test('each tab shows its page, or says that there is none yet, and carries its count', async ({ phone }) => {
  const main = await openMain(phone);
  const member = main.getByRole('button', { name: '会员' });
  for (const [count, text] of [
    [100, '99+'],
    ['12条', '12'],
    [99, '99'],
    [-3, ''],
    ['', ''],
  ] as const) {
    await ask(main, 'changeTabNum', 'vipFrame', count);
    // The text is compared as a whole, so an empty `text` also proves that the former count is
    // gone.
    await expect(member).toHaveText(`会员${text}`);
  }
  // The page of a tab may also be open in another window, where its frame is called "content" and is no tab.
  await ask(main, 'changeTabNum', 'content', 5);
  // The loop ended with an empty count, so a badge found here could only come from the call for
  // `content`.
  await expect(main.locator('.badge:not(:empty)')).toHaveCount(0);
  await member.click();
  await expect(member).toHaveClass(/active/);
  await expect(main.getByRole('button', { name: '首页' })).not.toHaveClass(/active/);
});

test('the header names what the company has chosen', async ({ phone }) => {
  // Parameter 1160 picks the source of the title: 1 is the company's name, 2 the text in 1161, and
  // 3 the brands, with the company's name as a fallback. The empty value counts as 0, which means
  // the brands alone.
  const parameters: Record<string, string> = { 1160: '', 1161: '同心同行' };
  phone.answer('miraBillsService.archives.QuerySysParameterService', (asked) => parameters[asked.text('param_code')] ?? '0');
  // The key may be in capitals or small letters, and the empty name must not leave a stray hyphen
  // in the joined title.
  phone.answer('com.kelo.app.service.stock.QueryDepotBrandService', () => [
    { BRAND_NAME: '织野' },
    { brand_name: '' },
    { brand_name: '青屿' },
  ]);
  const main = await openMain(phone);
  const title = main.locator('#header [data-type="title"]');
  await expect(title).toHaveText('织野-青屿');
  for (const [choice, text] of [
    ['1', '沐禾'],
    ['2', '同心同行'],
    ['3', '织野-青屿'],
  ] as const) {
    // The answer above looks into `parameters` at each request, so the change counts from the next
    // `setTitle`.
    parameters[1160] = choice;
    await ask(main, 'setTitle');
    await expect(title).toHaveText(text);
  }
  // The choice is still 3, so without brands the title falls back to the company's name. With 0 it
  // would become empty.
  phone.answer('com.kelo.app.service.stock.QueryDepotBrandService', () => []);
  await ask(main, 'setTitle');
  await expect(title).toHaveText('沐禾');
});

test('the cart’s count follows the bill', async ({ phone }) => {
  // Both spellings of the key are counted, and text as well as numbers: '2' and 1 make the 3
  // expected below.
  let lines = [{ BILLSUB_NUMS: '2' }, { billsub_nums: 1 }];
  phone.answer('B475', () => lines);
  const main = await openMain(phone);
  // Passing false marks the user as one who may sell, which shows the button and reads the bill.
  await ask(main, 'hidePos', false);
  const cart = main.getByRole('button', { name: '收银' });
  await expect(cart).toHaveText('3');
  lines = [];
  // The window first adds 1 to the number it knows, then the server's sum replaces that guess. The
  // bill is empty now, so 0 is stored and the button shows no number.
  await send(phone, 'posNums', { addNum: 1 });
  await expect(cart).toHaveText('');
  await expect.poll(() => stored(phone, 'posNums')).toBe('0');
  // With the reply held back, the count stays pending while another tab is tapped. A loading
  // overlay would catch the tap and let it run into its short timeout.
  const release = phone.hold('B475');
  await send(phone, 'posNums', { addNum: 1 });
  await expect.poll(() => phone.requests('B475').length).toBe(3);
  await main.getByRole('button', { name: '会员' }).click({ timeout: 2000 });
  release();
  // The cart's count is read in the background. In the cashier's windows a toast about its failure would look as if the
  // sale had failed.
  phone.refuse('B475', '网络连接异常');
  await main.evaluate(() => core.VekApiUI.openWindow('base', 'shop_cart', { content: 'error/error' }));
  await expect.poll(() => phone.windows()).toEqual(['index', 'shop_cart']);
  // Counting the requests beforehand shows when the one that fails has gone out.
  const known = phone.requests('B475').length;
  await ask(main, 'setPosNum');
  await expect.poll(() => phone.requests('B475').length).toBe(known + 1);
  // The failure must have been handled before the toasts are checked. An earlier look would find
  // none in any case.
  await main.waitForFunction(() => core.VekApi.isDoneAllTask());
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['index']);
  expect(await phone.toasts()).not.toContain('网络连接异常');
  // The main window is in front again, so the same failure is now shown.
  await ask(main, 'setPosNum');
  await phone.expectToast('网络连接异常');
  await ask(main, 'hidePos', true);
  await expect(cart).toBeHidden();
});

test('a menu opens over the page and leads to what is picked', async ({ phone }) => {
  const main = await openMain(phone);
  await main.getByRole('button', { name: '菜单' }).click();
  const menu = await phone.page('html/index_slide_menu');
  await expect(menu.getByText('设置')).toBeInViewport();
  // The back key closes an open menu first. Without one, `onKeyBack` would go on to leave the app.
  await phone.back();
  await expect(menu.getByText('设置')).toBeHidden();
  expect(await phone.windows()).toEqual(['index']);
  await main.getByRole('button', { name: '新建' }).click();
  await (await phone.page('html/index_add_menu')).getByText('新建会员').click();
  await expect.poll(() => phone.windows()).toEqual(['index', 'vip_add']);
});

test('an app that was left while it started can be used on return, with its menus', async ({ phone }) => {
  // A click through the DOM skips Playwright's wait for an element that is ready, so the home key
  // is pressed while the app is still starting.
  const key = (selector: string) => phone.top.evaluate((one) => document.querySelector<HTMLElement>(one)!.click(), selector);
  await phone.launch('index');
  await key('#keys .home-key');
  const main = await phone.page('index');
  await expect(main.locator('#content .loading')).toHaveCount(0, { timeout: 15_000 });
  await key('#home .icon');
  // A trial click checks that the point can be reached, without clicking. Anything left lying over
  // the page would make it fail.
  await (await phone.page('html/index_my')).locator('body').click({ position: { x: 180, y: 300 }, trial: true });
  await main.getByRole('button', { name: '新建' }).click();
  await expect((await phone.page('html/index_add_menu')).getByText('新建会员')).toBeInViewport();
});

test('a session that has ended is told once, and the way to a new one is open', async ({ phone }) => {
  const main = await openMain(phone);
  await main.evaluate(() => core.VekApiUI.openWindow('base', 'later', { content: 'error/error' }));
  await expect.poll(() => phone.windows()).toEqual(['index', 'later']);
  // The second event arrives while the first is being told, and `isTellingInvalid` makes the
  // window ignore it. Two dialogs would make the button's name ambiguous, and the click below
  // would fail.
  await send(phone, 'userLogInvalid');
  await send(phone, 'userLogInvalid');
  await phone.top.getByRole('button', { name: '马上登录' }).click();
  // The open windows may hold work that the user hasn't saved yet, so they stay.
  await expect.poll(() => phone.windows()).toEqual(['index', 'later', 'login']);
  // This time the open `login` window is the reason why nothing more is told.
  await send(phone, 'userLogInvalid');
  await expect(phone.top.getByRole('alertdialog')).toHaveCount(0);

  // A live stream turns the screen and fills it. If its window is closed from outside, it can't undo that itself.
  await main.evaluate(() => {
    device.screen.fullScreen(true);
    device.screen.orientation('landscape');
  });
  // Closing the windows above brings the main window to the front. Its `onShown` then ends full
  // screen and turns the phone upright.
  await send(phone, 'closeToIndexWin');
  await expect.poll(() => phone.windows()).toEqual(['index']);
  await expect(phone.top.locator('#phone')).not.toHaveClass(/landscape/);
  await expect(phone.top.locator('#status')).not.toHaveAttribute('hidden');
});

test('nobody works on without a login after a page was left that was logging out', async ({ phone }) => {
  const main = await openMain(phone);
  // The check after the first tab runs before this timer, which starts later.
  await main.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1000)));
  const settings = { name: 'settings', url: 'widget://base.html', params: { title: '设置', content: 'html/settings' } };
  await phone.top.evaluate((request) => window.phone!.open(request), settings);
  await phone.page('html/settings');
  // An empty `userinfo` stands for a logout that got as far as forgetting the user, but not to the
  // login page.
  await phone.top.evaluate(() => window.phone!.store.set('userinfo', ''));
  // Going back shows the main window, whose `onShown` checks the login again.
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['index', 'login']);
});

test('a payment that was broken off goes on for its own user and store, for twenty minutes', async ({ phone }) => {
  const { USERID, DEPARTID } = phone.backoffice.signIn('clerk');
  // The time so many minutes ago. With a limit of 20, an age of 19 passes and leaves the test a
  // minute to run, while 20.1 is six seconds too old.
  const minutes = (count: number) => Date.now() - count * 60_000;
  // The page in `content` takes the place of the payment page.
  const payment = { bill_id: '7', user_id: USERID, department_id: DEPARTID, timestamp: minutes(19), content: 'error/error' };
  // A payment for someone else or for another store isn't opened but stays in the store, as its
  // owner may still log in. One that is too old is removed. JSON drops an undefined `timestamp`,
  // and a payment without a time counts as too old.
  const cases: [name: string, payment: object, isOpened: boolean, isKept: boolean][] = [
    ['own', payment, true, true],
    ['of a colleague', { ...payment, user_id: 'other' }, false, true],
    ['of another store', { ...payment, department_id: 'other' }, false, true],
    ['of the store that a distributor has chosen', { ...payment, department_id: 'other', fc_user: true }, true, true],
    ['too old', { ...payment, timestamp: minutes(20.1) }, false, false],
    ['without a time', { ...payment, timestamp: undefined }, false, false],
  ];
  // The payment is in the store before the window opens, so this first check covers the start of
  // the app.
  const main = await openMain(phone, { store: { _pay_info_: JSON.stringify(payment) } });
  await expect.poll(() => phone.windows()).toEqual(['index', 'paycode']);
  for (const [name, record, isOpened, isKept] of cases) {
    await phone.top.evaluate((text) => {
      // While `paycode` is open, `resumePayment` returns at once, so each case has to begin with
      // the main window alone.
      window.phone!.windows.closeAbove('index');
      window.phone!.store.set('_pay_info_', text);
      // This entry is cleared together with an expired payment, so it shows whether the record was
      // dropped.
      window.phone!.store.set('link_info', 'link');
    }, JSON.stringify(record));
    await ask(main, 'resumePayment');
    expect(await phone.windows(), name).toEqual(isOpened ? ['index', 'paycode'] : ['index']);
    expect(await stored(phone, 'link_info'), name).toBe(isKept ? 'link' : '');
  }

  // The payment has been kept while another user was logged in.
  await phone.top.evaluate((text) => window.phone!.store.set('_pay_info_', text), JSON.stringify(payment));
  // The last case left no payment window open, so the one expected here comes from the login.
  await send(phone, 'onLogin');
  await expect.poll(() => phone.windows()).toEqual(['index', 'paycode']);
});

const tabs = { hux: ['首页', '消息', '新鲜事'], dral: ['首页', '商品', '会员'], vuq: ['首页', '消息', '商品', '会员'] };
for (const [edition, names] of Object.entries(tabs)) {
  test(`edition ${edition} has tabs of its own, and a scanner where there are goods`, async ({ phone }) => {
    const main = await openMain(phone, { edition });
    // A list of names checks their number and order too.
    await expect(main.locator('.tabbar-item')).toHaveText(names);
    // Of these editions only `hux` has no 商品 tab, so only there must the scan button stay hidden.
    await expect(main.getByLabel('扫码')).toBeVisible({ visible: names.includes('商品') });
  });
}

test('edition tkw has the user in the header at home, and the tab’s name elsewhere', async ({ phone }) => {
  // One number feeds both replies: 1 gives a bell of 1 and 10 gold, while 0 hides the bell and
  // gives 0 gold.
  let total = 1;
  phone.answer('mira-service-mobile/api/mobile/msgnotify/count', () => Response.json({ success: true, data: null, total }));
  phone.answer('MiraBrelService.user_extend.QueryUserExtendService', () => ({
    userExtend: { GRADE_NAME: '金牌', REWARD_SUM: total * 10 },
  }));
  const main = await openMain(phone, { edition: 'tkw' });
  const user = main.locator('#user');
  await expect(user.locator('.row-title')).toHaveText('林静怡金牌');
  await expect(user.locator('.row-line')).toHaveText('金币 10工号 clerk');
  await expect(main.locator('#bell')).toHaveText('1');
  total = 0;
  // The event has to renew the header by itself. The bell's own timer pauses for ten seconds, far
  // longer than the two allowed below.
  await send(phone, 'backGole');
  await expect(user).toContainText('金币 0');
  await expect(main.locator('#bell')).toBeHidden({ timeout: 2000 });
  await main.getByRole('button', { name: '会员' }).click();
  await expect(main.locator('#header [data-type="title"]')).toHaveText('会员');
  await expect(user).toBeHidden();
  await ask(main, 'changeSubTitle', 'vipFrame', '湖滨路店');
  await expect(main.locator('[data-type="sub-title"]')).toHaveText('湖滨路店');

  // The goods page is told when it becomes visible again, after another tab and after another window.
  await phone.top.evaluate(() =>
    window.phone!.events.on('__callFunction__', ({ method }) => {
      // Adds a plus sign for each call, so `++` at the end means two: one for the tab and one for
      // the return from `msg_remind`.
      if (method === 'onStyleFrameShow') window.phone!.store.set('shown', `${window.phone!.store.get('shown') ?? ''}+`);
    }),
  );
  await main.getByRole('button', { name: '商品' }).click();
  await expect(main.locator('[data-type="sub-title"]')).toBeHidden();
  await main.getByLabel('消息提醒').click();
  await expect.poll(() => phone.windows()).toEqual(['index', 'msg_remind']);
  await phone.top.evaluate(() => window.phone!.windows.close('msg_remind'));
  await expect.poll(() => stored(phone, 'shown')).toBe('++');

  await expect.poll(() => stored(phone, 'menus')).toContain('C1CC0083');
  await ask(main, 'openFindPopover');
  await expect((await phone.page('html/UI/find_popover')).locator('.vek-grid')).toContainText('问答天地');
});

test('edition jov claims its gold when the person comes back', async ({ phone }) => {
  const main = await openMain(phone, { edition: 'jov' });
  const claim = 'mira-service-mobile/api/mobile/getgoldreward/get';
  // Opening the app claims nothing. Claims start when the window appears again or the app resumes.
  expect(phone.requests(claim)).toHaveLength(0);
  await main.evaluate(() => core.VekApiUI.openWindow('base', 'later', { content: 'error/error' }));
  await expect.poll(() => phone.windows()).toEqual(['index', 'later']);
  // Closing the window above makes the main window appear again, which sends the three claims.
  await phone.top.evaluate(() => window.phone!.windows.close('later'));
  // All requests are sent at once, and may arrive in any order.
  const claimed = () => phone.requests(claim).map(({ type }) => type);
  await expect.poll(() => claimed().sort()).toEqual(['1007', '1008', '1012']);

  // The gold for members is paid only once.
  const { db } = phone.backoffice;
  const earned = () => db.gold.filter(({ userId, reason }) => userId === '3001' && reason === '1008').map(({ change }) => change);
  const members = db.members.filter(({ clerkId }) => clerkId === '3001').length;
  // Five gold for every full ten members, so 23 members would bring 10. The list must hold exactly
  // one payment.
  await expect.poll(earned).toEqual([Math.floor(members / 10) * 5]);
  // Resuming sends the same three claims again, which makes six, yet the gold for members isn't
  // booked a second time.
  await send(phone, 'resume');
  await expect.poll(() => claimed().length).toBe(6);
  expect(earned()).toHaveLength(1);
});
