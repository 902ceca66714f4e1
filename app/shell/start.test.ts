/*
 * Runs the start page on a simulated phone against a simulated backoffice, and checks which
 * windows end up open and how often the server was asked. The list `root`, `index` means that the
 * start has reached the main window. Answers, losses and stored values are set before the start
 * that should meet them, because the page asks for its login straight away.
 */
import { day } from '../../backoffice/server/days';
import { expect, reply, test } from '../../tools/testing';

/**
 * Must match the path in `askSlides`, or the silent answer below would not apply to the slides.
 */
const splash = 'mira-service-mobile/api/mobile/settinglogin/app/query';
const slide = (refId: string, kind: string) => ({ refId, kind, picture: 'Attachment/1.svg' });

test('the first start asks who it is, and leads on to the tabs', async ({ phone }) => {
  await phone.start({ user: null });
  const login = await phone.page('html/login/index');
  await phone.back();
  // Cancelling has to leave the login open, as the form is filled in next.
  await reply(phone, '确定要退出程序?', '取消');
  await login.getByLabel('账号', { exact: true }).fill('clerk');
  await login.getByLabel('密码', { exact: true }).fill('123456');
  await login.getByRole('button', { name: '登录', exact: true }).click();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  expect(phone.requests('login')).toHaveLength(1);
});

test('the last user is signed in again, and is soon at the tabs', async ({ phone }) => {
  await phone.start();
  const main = await phone.page('index');
  await expect(main.getByRole('button', { name: '商品' })).toBeVisible();
  expect(phone.requests('login')).toHaveLength(1);
  await phone.page('html/index_my');
  // The home tab has loaded, and the user didn't have to log in.
  expect(await phone.windows()).toEqual(['root', 'index']);
});

test('each start tries the kept password once, and asks for a login when it is refused', async ({ phone }) => {
  const clerk = phone.backoffice.db.users.find(({ code }) => code === 'clerk')!;
  let isDown = true;
  // `isDown` is read at each request, so clearing it later changes the answer without a new
  // handler.
  phone.answer('login', () => (isDown ? Response.json({ msg: '系统维护中' }) : phone.backoffice.signIn('clerk')));
  await phone.start();
  await expect(phone.top.getByText('系统维护中')).toBeVisible();
  // While the user reads the message, nothing may cover it, and the main window must not open below.
  await phone.top.waitForTimeout(6000);
  expect(await phone.windows()).toEqual(['root']);
  await phone.top.getByRole('button', { name: '确定' }).click();
  await phone.page('html/login/index');
  expect(phone.requests('login')).toHaveLength(1);

  isDown = false;
  clerk.hasLeft = true;
  await phone.restart();
  await expect(phone.top.getByText('当前用户已离职不允许登录')).toBeVisible();
  clerk.hasLeft = false;
  await phone.restart();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  // One request for each of the three starts: a refusal isn't retried, and the kept password
  // survives two refusals, since the third start succeeds without typing.
  expect(phone.requests('login')).toHaveLength(3);
});

test('whoever helps out in another store begins the next day in her own', async ({ phone }) => {
  await phone.start();
  await phone.page('html/index_my');
  const choose = (_chosenOn: string) =>
    phone.top.evaluate((day) => {
      const user = JSON.parse(window.phone!.store.get('userinfo')!);
      window.phone!.store.set('userinfo', JSON.stringify({ ...user, DEPARTID: '102', _chosenOn: day }));
    }, _chosenOn);
  const store = () => phone.top.evaluate(() => JSON.parse(window.phone!.store.get('userinfo')!).DEPARTID);
  // A store chosen today stays (102), one chosen yesterday gives way to her own (101). In the last
  // case the login request is lost, so 101 must come from the stored user and not from the server.
  for (const [chosenOn, expected, loss] of [
    [day(), '102'],
    [day(-1), '101'],
    [day(-1), '101', 'request'],
  ] as const) {
    phone.lose('login', loss);
    await choose(chosenOn);
    await phone.restart();
    // The main window opens after the user is stored, so waiting for its home tab keeps the check
    // from reading too early.
    await phone.page('html/index_my');
    expect(await store()).toBe(expected);
  }
});

test('whoever has no network goes on', async ({ phone }) => {
  await phone.start();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  await phone.network('lost');
  await phone.restart();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  // The check of the password waits until there is a connection.
  const checks = phone.requests('BCG2').length;
  // The count is taken before the network returns, so exactly one more request proves that the
  // check had waited.
  await phone.network('good');
  await phone.top.evaluate(() => window.phone!.events.raise('online'));
  await expect.poll(() => phone.requests('BCG2').length).toBe(checks + 1);
});

test('a server that keeps silent keeps nobody out, and its late answer reaches the tabs', async ({ phone }) => {
  let answer = () => {};
  const user = { ...phone.backoffice.signIn('clerk'), DEPARTID: '102' };
  // `answer` does nothing until the login request arrives and puts the real resolver in its place.
  phone.answer('login', () => new Promise((resolve) => (answer = () => resolve(user))));
  phone.answer(splash, () => new Promise(() => {}));
  await phone.start();
  await expect((await phone.page('start')).getByText('正在登录中...')).toBeVisible();
  // The login is given up after 5 seconds, and the slides are then not awaited. Two waits in a row
  // would take 10 seconds and miss the limit of 8.
  await expect.poll(() => phone.windows(), { timeout: 8000 }).toEqual(['root', 'index']);
  await phone.page('index');
  answer();
  await expect.poll(() => phone.backoffice.push('102', { title: '', text: '' })).toBe(1);
});

test('the company’s slides are shown for as long as it says, and lead to what they are about', async ({ phone }) => {
  // The id -1 leads nowhere, so a tap on the first slide leaves the countdown running. Two slides
  // in 3 seconds get 1.5 seconds each.
  const slides = [slide('-1', '0'), slide('7', '4')];
  phone.backoffice.db.splashes.push({ id: '1', seconds: 3, showsSeconds: true, canSkip: true, slides });
  await phone.start();
  const start = await phone.page('start');
  await expect(start.getByText('3s后关闭')).toBeVisible();
  await start.locator('.slide').first().click();
  await expect(start.getByText('2s后关闭')).toBeVisible();
  await expect(start.locator('.slide').last()).toBeInViewport({ ratio: 0.9 });
  await start.locator('.slide').last().click();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index', 'forum_post_info']);

  // The slides are first requested with the old session, and must still appear when that session
  // is no longer valid.
  phone.backoffice.db.sessionSecret = 'The kept session has ended.';
  await phone.restart();
  await (await phone.page('start')).getByText('跳过').click();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
});
