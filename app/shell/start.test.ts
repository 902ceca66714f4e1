import { expect, reply, test } from '../../tools/testing';

const splash = 'mira-service-mobile/api/mobile/settinglogin/app/query';
const slide = (refId: string, kind: string) => ({ refId, kind, picture: 'Attachment/1.svg' });

test('the first start asks who it is, and leads on to the tabs', async ({ phone }) => {
  await phone.start({ user: null });
  const login = await phone.page('html/login/index');
  await phone.back();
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
  // Home has been asked for, and nobody has been asked to sign in.
  expect(await phone.windows()).toEqual(['root', 'index']);
});

test('a leaver is refused and may only sign in by hand; whoever has no network goes on', async ({ phone }) => {
  const change = phone.backoffice.db.users.find(({ code }) => code === 'clerk')!;
  change.hasLeft = true;
  await phone.start();
  await expect(phone.top.getByText('当前用户已离职不允许登录')).toBeVisible();
  await phone.restart();
  await phone.top.getByRole('button', { name: '确定' }).click();
  const login = await phone.page('html/login/index');
  await expect.poll(() => phone.windows()).toEqual(['root', 'login']);
  // A password that is sent again at each start would lock the account.
  expect(phone.requests('login')).toHaveLength(1);

  change.hasLeft = false;
  await login.getByLabel('密码', { exact: true }).fill('123456');
  await login.getByLabel('账号', { exact: true }).fill('clerk');
  await login.getByRole('button', { name: '登录', exact: true }).click();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  expect(phone.requests('login')).toHaveLength(2);

  // A busy gateway hasn't refused anybody.
  phone.answer('login', () => Response.json({ msg: '系统繁忙' }));
  await phone.restart();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);

  await phone.network('lost');
  await phone.restart();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  // Whether the password is still good is asked when the server can be reached.
  const checks = phone.requests('BCG2').length;
  await phone.network('good');
  await phone.top.evaluate(() => window.phone!.events.raise('online'));
  await expect.poll(() => phone.requests('BCG2').length).toBe(checks + 1);
});

test('a server that keeps silent keeps nobody out, and its late answer reaches the tabs', async ({ phone }) => {
  let answer = () => {};
  const user = { ...phone.backoffice.signIn('clerk'), DEPARTID: '102' };
  phone.answer('login', () => new Promise((resolve) => (answer = () => resolve(user))));
  phone.answer(splash, () => new Promise(() => {}));
  await phone.start();
  await expect((await phone.page('start')).getByText('正在登录中...')).toBeVisible();
  await expect.poll(() => phone.windows(), { timeout: 8000 }).toEqual(['root', 'index']);
  await phone.page('index');
  answer();
  await expect.poll(() => phone.backoffice.push('102', { title: '', text: '' })).toBe(1);
});

test('the company’s slides are shown for as long as it says, and lead to what they are about', async ({ phone }) => {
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

  phone.backoffice.db.sessionSecret = 'The kept session has ended.';
  await phone.restart();
  await (await phone.page('start')).getByText('跳过').click();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
});
