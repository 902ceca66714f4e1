/*
 * Ends the server's sessions while pages are at work, and watches what becomes of their calls: a
 * silent login with the kept password, a second sending, or a question to sign in by hand. A test
 * usually opens pages, calls `endSessions`, sends a call, and then counts logins, `userLogInvalid`
 * events or open windows. `openApp` starts the whole app and also moves the clock on, without
 * which the first silent login would not be due. Logins are counted from a number taken beforehand
 * wherever the start of the app may have added some.
 */
import type { Frame } from '@playwright/test';
import { day } from '../../../../backoffice/server/days';
import { expect, test } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

/**
 * The server's refusal of an ended session, written by hand for the test that must decide when it
 * arrives.
 */
const ended = { success: false, msg: 'mira Invalid Token' };

/** Makes the server refuse all sessions that it has given out so far. */
const endSessions = (phone: TestPhone) => void (phone.backoffice.db.sessionSecret += '+');

/** Moves the start page's clock on by a minute. It renews a login only if the last session has lasted that long. */
async function letTimePass(phone: TestPhone): Promise<void> {
  // Wraps the clock that is already there, so the calls add up: after `openApp` and one more call
  // the start page is two minutes ahead. Other pages keep the real time.
  const start = await phone.page('start');
  await start.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 60_000;
  });
}
const stored = (phone: TestPhone) => phone.top.evaluate(() => JSON.parse(window.phone!.store.get('userinfo')!));

/** Counts the events with this name that pages send from now on. */
async function count(phone: TestPhone, event: string): Promise<() => Promise<number>> {
  // The counter lives in the top window under the event's name, so it outlasts pages that close.
  // Call this once per event in a test: a second call sets the counter back to 0 and adds another
  // listener, which would count each event twice.
  await phone.top.evaluate((name) => {
    const heard = window as unknown as Record<string, number>;
    heard[name] = 0;
    window.phone!.events.on(name, () => heard[name]++);
  }, event);
  return () => phone.top.evaluate((name) => (window as unknown as Record<string, number>)[name], event);
}

/** Starts the app and opens a window above the main one for each name. */
async function openApp(phone: TestPhone, ...names: string[]): Promise<Frame[]> {
  await phone.start();
  const main = await phone.page('index');
  // Waits until the main window has loaded its content, so that a test doesn't end the sessions in
  // the middle of the start.
  await expect(main.locator('#content .loading')).toHaveCount(0, { timeout: 15_000 });
  const pages: Frame[] = [];
  for (const name of names) {
    // Runs inside the main window's frame and sees nothing of this file, so the name has to be
    // passed in.
    const open = (window: string) => core.VekApiUI.openWindow('base', window, { title: window, content: 'html/trial/hello' });
    pages.push(await phone.opened('html/trial/hello', () => main.evaluate(open, name)));
  }
  // Starting the app counts as a fresh session. Without this minute the first ended session would
  // lead to the question to sign in by hand.
  await letTimePass(phone);
  return pages;
}

/**
 * Needs the question about the ended session to be on screen, since its button opens the login
 * page. Where that page is already open, use `fillIn`.
 */
async function signIn(phone: TestPhone, usercode: string, password: string): Promise<void> {
  await phone.top.getByRole('button', { name: '马上登录' }).click();
  await fillIn(await phone.page('html/login/index'), usercode, password);
}

async function fillIn(login: Frame, usercode: string, password: string): Promise<void> {
  await login.getByLabel('账号', { exact: true }).fill(usercode);
  await login.getByLabel('密码', { exact: true }).fill(password);
  await login.getByRole('button', { name: '登录', exact: true }).click();
}

test('calls of every form outlive their session: all share one login, and each is sent once more', async ({ phone }) => {
  // Each service answers with its own name, so a mixed-up answer would show.
  for (const name of ['a.b', 'c.d', 'e/f', 'B123']) phone.answer(name, () => [name]);
  // Sends the file's content back, which shows that the upload still carries its file when it goes
  // out a second time.
  phone.answer('UploadFile', ({ files }) => files[0]!.content.toString());
  const page = await phone.open('html/trial/hello');
  // The page was opened without a login by hand, so the test itself keeps the password that the
  // silent login needs.
  await phone.top.evaluate(() => window.phone!.secrets.set('password:clerk', '123456'));
  const invalid = await count(phone, 'userLogInvalid');
  endSessions(phone);
  const results = await page.evaluate(async () => {
    const { VekApi } = core;
    await device.files.write('fs://note.txt', '内容');
    const told: unknown[] = [];
    VekApi.on('AllTaskDoned', () => told.push('all done'));
    const note = ({ success }: { success: boolean }) => told.push(success);
    // The calls start together, before any reply can come, so they all meet the ended session and
    // must wait for the same login.
    const answers = await Promise.all([
      VekApi.invoke('a.b', {}, note),
      VekApi.invokeV3Java('c.d', {}, note),
      VekApi.microservice('e/f', {}, note),
      VekApi.invoke('upload', { apiAjax: 1, type: 'note', files: { file: 'fs://note.txt' } }, note),
      VekApi.invokeOld('B123'),
    ]);
    // The forms of call wrap their data differently; this unpacks them to the bare value.
    return { told, answers: answers.map((answer: any) => answer.obj ?? answer.data?.obj ?? answer.data) };
  });
  expect(results.answers).toEqual([['a.b'], ['c.d'], ['e/f'], '内容', ['B123']]);
  expect(results.told).toEqual(expect.arrayContaining(['all done', true, true, true, true]));
  expect(phone.requests('login')).toHaveLength(1);
  // Once with the ended session and once with the new one.
  expect(phone.requests('a.b')).toHaveLength(2);
  expect(await invalid()).toBe(0);
  expect(JSON.stringify(await stored(phone))).not.toContain('123456');
});

test('the windows of the running app share one login, and stay open', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const pages = await openApp(phone, 'one', 'two');
  const before = phone.requests('login').length;
  const logins = await count(phone, 'onLogin');
  endSessions(phone);
  // The calls come from two frames, so sharing one login has to work between windows and not just
  // within a page.
  const answers = await Promise.all(pages.map((page) => page.evaluate(() => core.VekApi.invoke('a.b'))));
  expect(answers).toMatchObject([{ data: 'done' }, { data: 'done' }]);
  expect(phone.requests('login')).toHaveLength(before + 1);
  expect(await phone.windows()).toEqual(['root', 'index', 'one', 'two']);
  // The pages were not told of a new login, so none of them has started anew.
  expect(await logins()).toBe(0);
});

test('whoever has to sign in by hand goes on where she was; another finds nothing open', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const { db } = phone.backoffice;
  const clerk = db.users.find(({ code }) => code === 'clerk')!;
  const manager = db.users.find(({ code }) => code === 'manager')!;
  // From here on the kept password is refused, so the silent login fails and the user has to sign
  // in by hand.
  clerk.passwordHash = '';
  endSessions(phone);
  const answer = page!.evaluate(() => core.VekApi.invoke('a.b'));
  await expect(phone.top.getByText('登录信息已失效，请重新登录！')).toBeVisible();
  // Both users have the same password, so the manager's hash makes the clerk's valid again.
  clerk.passwordHash = manager.passwordHash;
  await signIn(phone, 'clerk', '123456');
  expect(await answer).toMatchObject({ success: true, data: 'done' });
  await expect.poll(() => phone.windows()).toEqual(['root', 'index', 'report']);

  clerk.passwordHash = '';
  endSessions(phone);
  // When another user signs in, the window of this call closes, and the evaluation may reject with
  // it.
  const late = page!.evaluate(() => core.VekApi.invoke('a.b')).catch(() => undefined);
  await signIn(phone, 'manager', '123456');
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
  await late;
  // The clerk's waiting call must not go out in the manager's name: it would then act for the
  // wrong user.
  expect(phone.backoffice.requests.filter(({ name, user }) => name === 'a.b' && user === 'manager')).toEqual([]);
  expect(await phone.toasts()).not.toContain('登录信息已失效，请重新登录');
});

test('whoever was about to switch accounts, and stays, is asked to sign in all the same', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const clerk = phone.backoffice.db.users.find(({ code }) => code === 'clerk')!;
  const { passwordHash } = clerk;
  clerk.passwordHash = '';
  endSessions(phone);
  // Opens the login page as if to switch accounts. `void` keeps the evaluation from waiting for
  // its result.
  await phone.opened('html/login/index', () => page!.evaluate(() => void core.checkLogin(true)));
  const invalid = await count(phone, 'userLogInvalid');
  const answers = Promise.all([1, 2].map(() => page!.evaluate(() => core.VekApi.invoke('a.b'))));
  await expect.poll(() => phone.requests('a.b').length).toBe(2);
  // Going back must come after the silent login has failed; before that, the test would not show
  // what happens to calls that already need a login by hand.
  await expect.poll(invalid).toBeGreaterThan(0);
  // Leaves the login page without signing in, so the clerk remains the user although her session
  // has ended.
  await phone.back();
  await expect.poll(() => phone.windows()).toEqual(['root', 'index', 'report']);
  clerk.passwordHash = passwordHash;
  // A third call joins the two that are waiting, and the one login by hand must serve all three.
  const next = page!.evaluate(() => core.VekApi.invoke('a.b'));
  await signIn(phone, 'clerk', '123456');
  expect([...(await answers), await next]).toMatchObject(Array(3).fill({ data: 'done' }));
});

test('whoever signs in by hand isn’t asked again when the silent login is refused after that', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const invalid = await count(phone, 'userLogInvalid');
  let refuse: (() => void) | undefined;
  // Holds the first login, the silent one, until the test calls `refuse`. Once that function
  // exists, later logins succeed at once.
  phone.answer('login', () => {
    if (refuse) return phone.backoffice.signIn('clerk');
    return new Promise((resolve) => (refuse = () => resolve(Response.json({ msg: '密码不正确' }))));
  });
  endSessions(phone);
  const answer = page!.evaluate(() => core.VekApi.invoke('a.b'));
  // The silent login must be on its way before the login by hand starts, or that one would be held
  // instead.
  await expect.poll(() => refuse).toBeTruthy();
  await fillIn(await phone.opened('html/login/index', () => page!.evaluate(() => void core.checkLogin(true))), 'clerk', '123456');
  await phone.expectToast('登录成功');
  // The refusal arrives after the session has been replaced, so it concerns nobody any more and
  // the call goes on with the new session.
  refuse!();
  expect(await answer).toMatchObject({ data: 'done' });
  expect(await invalid()).toBe(0);
});

test('a refused password isn’t sent again, and each refused call is told', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const before = phone.requests('login').length;
  const invalid = await count(phone, 'userLogInvalid');
  // A message without a session is a refusal, unlike a lost request, so the password must not be
  // tried again.
  phone.answer('login', () => Response.json({ msg: '系统维护中' }));
  endSessions(phone);
  for (const refused of [1, 2, 3]) {
    void page!.evaluate(() => core.VekApi.invoke('a.b')).catch(() => undefined);
    // Waits for each refusal before the next call, so the calls meet it one by one and can't just
    // share a login still under way.
    await expect.poll(invalid).toBe(refused);
  }
  await expect(phone.top.getByRole('alertdialog')).toContainText('系统维护中');
  // Three calls, yet one login: the second and third are refused without asking the server.
  expect(phone.requests('login')).toHaveLength(before + 1);
});

test('two phones on one account don’t sign in against each other', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const ask = () => page!.evaluate(() => core.VekApi.invoke('a.b'));
  const before = phone.requests('login').length;
  endSessions(phone);
  expect(await ask()).toMatchObject({ data: 'done' });
  // Stands for the other phone, whose login ends this one's session. It comes less than a minute
  // after the renewal, so a silent login would start a contest between the phones, and the user is
  // asked instead.
  endSessions(phone);
  const answer = ask();
  await expect(phone.top.getByText('登录信息已失效，请重新登录！')).toBeVisible();
  expect(phone.requests('login')).toHaveLength(before + 1);
  await signIn(phone, 'clerk', '123456');
  expect(await answer).toMatchObject({ data: 'done' });
});

test('a late answer to a former session ends nothing', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const invalid = await count(phone, 'userLogInvalid');
  const users = { clerk: phone.backoffice.signIn('clerk'), manager: phone.backoffice.signIn('manager') };
  // In the first round the same user has a new session, so her call is sent again. In the second
  // another user has taken over, so the call is given up as undone.
  for (const [next, result] of [
    ['clerk', { success: true, data: 'done' }],
    ['manager', { success: false, unanswered: 'undone' }],
  ] as const) {
    let release = () => {};
    // The first request gets the late refusal as soon as `release` is called; a repeated one would
    // get 'done'.
    const replies = [new Promise((resolve) => (release = () => resolve(Response.json(ended)))), 'done'];
    phone.answer('a.b', () => replies.shift());
    const asked = phone.requests('a.b').length;
    const answer = page.evaluate(() => core.VekApi.invoke('a.b'));
    // The call must have left with the former session before that is replaced below.
    await expect.poll(() => phone.requests('a.b').length).toBe(asked + 1);
    endSessions(phone);
    // `endSessions` has also ended the sessions in `users`, so the fields of a fresh one are laid
    // over them.
    const user = JSON.stringify({ ...users[next], ...phone.backoffice.signIn(next) });
    // Writes the store directly, so the page isn't told and has to notice the new session when the
    // refusal arrives.
    await phone.top.evaluate((text) => window.phone!.store.set('userinfo', text), user);
    release();
    expect(await answer, next).toMatchObject(result);
  }
  expect(await invalid()).toBe(0);
  expect(phone.requests('login')).toHaveLength(0);
});

test('without an answer to the login nobody has to sign in, and the next call tries again', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const ask = () => page!.evaluate(() => core.VekApi.invoke('a.b'));
  // Only logins are lost: the main window sends other requests, which must go on.
  let loss: 'request' | undefined = 'request';
  // The function is asked at each login, so clearing `loss` below lets the next one through.
  phone.lose('login', () => loss);
  endSessions(phone);
  // The call was refused for its session and never repeated, so it is certain that the server has
  // not carried it out: 'undone'.
  expect(await ask()).toMatchObject({ success: false, unanswered: 'undone', msg: '服务器暂时没有响应' });
  loss = undefined;
  // Succeeds without moving the clock on again: a login that got no answer doesn't use up the
  // minute.
  expect(await ask()).toMatchObject({ success: true, data: 'done' });
  expect(await phone.windows()).toEqual(['root', 'index', 'report']);
});

test('a change that only lacks a new session says so, and goes out again without a question', async ({ phone }) => {
  phone.answer('trial.Save', () => undefined);
  const page = await phone.open('html/trial/kit');
  await phone.top.evaluate(() => window.phone!.secrets.set('password:clerk', '123456'));
  // Given as a plain word, the loss hits a single login; the second save gets through with nothing
  // to lift it.
  phone.lose('login', 'request');
  endSessions(phone);
  const save = () => page.evaluate(async () => Boolean(await kit.save({ service: 'trial.Save' })));
  expect(await save()).toBe(false);
  await phone.expectToast('服务器暂时没有响应');
  // Since the first attempt certainly changed nothing, it may be repeated without asking whether
  // to risk saving twice.
  expect(await save()).toBe(true);
});

test('whoever helps out in another store stays there when she signs in again, as long as she may', async ({ phone }) => {
  phone.answer('a.b', () => 'done');
  const [page] = await openApp(phone, 'report');
  const own = (await stored(phone)).DEPARTID;
  const { db } = phone.backoffice;
  // The choice carries today's date, because `inTodaysStore` would otherwise go back to her own
  // store.
  const choose = (DEPARTID: string) =>
    page!.evaluate((choice) => void core.VekApi.getLoginUser({ ...core.VekApi.getLoginUser(), ...choice }), {
      DEPARTID,
      _chosenOn: day(),
    });
  const renew = async () => {
    // Every renewal needs its own minute since the last session, or it would end in a login by
    // hand.
    await letTimePass(phone);
    endSessions(phone);
    return page!.evaluate(() => core.VekApi.invoke('a.b'));
  };
  await choose('102');
  expect(await renew()).toMatchObject({ data: 'done' });
  expect((await stored(phone)).DEPARTID).toBe('102');

  // The clerk may not work in this store, so `keepStore` drops the choice and the new session
  // stays with her own.
  await choose(db.stores.at(-1)!.id);
  // The page was opened for the former store, so it must close.
  void renew().catch(() => undefined);
  await expect(phone.top.getByText('您的工作店铺已变更，请从首页重新开始')).toBeVisible();
  expect((await stored(phone)).DEPARTID).toBe(own);
  // The report held data of the store she has left, so it is closed and just the main windows
  // remain.
  await expect.poll(() => phone.windows()).toEqual(['root', 'index']);
});
