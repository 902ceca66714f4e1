import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { dist } from '../../tools/build';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

const excuse = 'error/error';
/** A file that is copied with the app, but that no page in these tests needs. */
const unreadable = '**/widget/script/provinces.js';

// These tests start the whole app several times, and copy most of its files.
test.describe.configure({ timeout: 120_000 });

/** A patch that changes one text of the app. */
const patchWith = (text: string) => ({
  [`${excuse}.html`]: readFileSync(join(dist, 'widget', `${excuse}.html`), 'utf8').replace('敬请期待', text),
});

/** Starts the app from a package without the features, to save time: a patch treats few files in the same way as many. */
async function start(phone: TestPhone, edition?: string): Promise<void> {
  await phone.top.route('**/widget/files.json', async (route) => {
    const files: string[] = await (await route.fetch()).json();
    await route.fulfill({ json: files.filter((file) => !/^html\/(?!templates)/.test(file)) });
  });
  await phone.start({ edition });
}

/** Changes the settings of the package. */
const configure = (phone: TestPhone, change: (config: Record<string, string>) => object) =>
  phone.top.route('**/widget/res/config.json', async (route) => {
    const config = await (await route.fetch()).json();
    await route.fulfill({ json: { ...config, ...change(config) } });
  });

const flags = (phone: TestPhone) =>
  phone.top.evaluate(() => Object.values(JSON.parse(window.phone!.store.get('patchUpdateSetting')!)).join(''));
const kindOf = async (phone: TestPhone, path: string) =>
  (await phone.page('root')).evaluate((one) => device.files.kind(one), path);
const confirm = (phone: TestPhone) => phone.top.getByRole('button', { name: '马上更新' });
/** The question appears only when all files of the app have been copied. */
const agree = (phone: TestPhone) => confirm(phone).click({ timeout: 30_000 });
const leaveAndReturn = (phone: TestPhone) => phone.top.evaluate(() => (window.phone!.pause(), window.phone!.resume()));

/** Returns to the app, and waits until the app has asked for a patch and reacted to the answer. */
async function returnAndAsk(phone: TestPhone): Promise<void> {
  const answered = phone.top.waitForResponse(/act=getpatch/);
  await expect(async () => {
    await leaveAndReturn(phone);
    await Promise.race([answered, phone.top.waitForTimeout(200).then(() => Promise.reject(new Error('busy')))]);
  }).toPass();
  await phone.top.waitForTimeout(300);
}

/** Checks that the windows show the text from the patch. */
async function expectText(phone: TestPhone, text: string): Promise<void> {
  // All files of the app are copied before the main window opens.
  await expect.poll(() => phone.windows(), { timeout: 20_000 }).toContain('index');
  const main = await phone.page('index');
  await main.evaluate(() => core.VekApiUI.openWindow('base', 'later', { title: '直播', content: 'html/none/yet' }));
  await expect
    .poll(async () => {
      const pages = phone.top.frames().filter((frame) => frame.url().includes(excuse));
      return (
        await Promise.all(
          pages.map((page) =>
            page
              .locator('#message')
              .textContent()
              .catch(() => ''),
          ),
        )
      ).join();
    })
    .toContain(text);
  await phone.top.evaluate(() => window.phone!.windows.close('later'));
}

test('a patch becomes part of the app when the person agrees, and so does the next', async ({ phone }) => {
  phone.backoffice.offerPatch({ ...patchWith('第一版'), 'error/first.html': 'a page of the first patch' });
  await start(phone);
  await agree(phone);
  await expectText(phone, '第一版');
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(1);

  await leaveAndReturn(phone);
  // Scripts are cached for a day by their address, but a patch must replace them at once. A small patch must not copy
  // the files again that it doesn't change.
  await phone.top.route(unreadable, (route) => route.abort());
  phone.backoffice.offerPatch({
    'error/script/error.js': 'document.querySelector("#message").textContent = "第二版"',
    // In the package this script is joined with others into one file, from which all pages load it.
    'script/language/lang.js': 'core.Lang.register({ JI_FEN: { "zh-cn": "积点" } })',
  });
  await leaveAndReturn(phone);
  await agree(phone);
  await expectText(phone, '第二版');
  expect(await (await phone.page('index')).evaluate(() => core.Lang.get('JI_FEN'))).toBe('积点');
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(2);
  // The second patch doesn't change this file, so it must be as in the package. The first patch's own file must be gone.
  const left = await (
    await phone.page('root')
  ).evaluate(() => [device.files.readNow('fs://widget/error/error.html'), device.files.kind('fs://widget/error/first.html')]);
  expect(left).toEqual([expect.stringContaining('敬请期待'), 'none']);

  // Puts the files into the state in which they are left if the app is killed while one patch replaces another.
  await (await phone.page('root')).evaluate(() => device.files.rename('fs://patch/base/widget', 'fs://patch/base/former'));
  phone.backoffice.offerPatch(patchWith('第三版'));
  await leaveAndReturn(phone);
  await agree(phone);
  await expectText(phone, '第三版');
});

test('nobody is asked over an open window', async ({ phone }) => {
  await start(phone);
  const main = await phone.page('index');
  await main.evaluate(() => core.VekApiUI.openWindow('base', 'bill', { title: '收款', content: 'html/none/yet' }));
  await expect.poll(() => phone.windows()).toContain('bill');
  phone.backoffice.offerPatch(patchWith('第一版'));
  await leaveAndReturn(phone);
  await expect.poll(() => flags(phone), { timeout: 30_000 }).toBe('010');
  await phone.top.waitForTimeout(500);
  await expect(confirm(phone)).toBeHidden();
  await phone.top.evaluate(() => window.phone!.windows.close('bill'));
  await expect(confirm(phone)).toBeVisible({ timeout: 15_000 });
});

test('an app that is killed while it takes in a patch starts whole, and with the patch', async ({ phone }) => {
  await phone.top.route(unreadable, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 2000));
    await route.continue().catch(() => {});
  });
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await expect.poll(() => kindOf(phone, 'fs://widget/script'), { timeout: 30_000 }).toBe('folder');
  phone.backoffice.offerPatch();
  await phone.restart();
  const root = await phone.page('root');
  await expect(root.getByText(/正在检查文件[1-9]/)).toBeVisible();
  await phone.restart();
  await expectText(phone, '第一版');
  await phone.restart();
  await expectText(phone, '第一版');
});

test('without room for a patch the app runs as it was, and takes the patch when there is room', async ({ phone }) => {
  await phone.top.addInitScript(() => {
    const hasRoom = () => !!localStorage.getItem('room');
    navigator.storage.estimate = async () => ({ quota: hasRoom() ? 50_000_000 : 10_000_000, usage: 0 });
    const shelves = IDBObjectStore.prototype;
    const put = Reflect.get(shelves, 'put');
    shelves.put = function (value, key) {
      if (hasRoom() || !/^fs\/(widget\/script|patch\/base\/changing)\//.test(String(key))) return put.call(this, value, key);
      localStorage.setItem('tries', `${localStorage.getItem('tries') ?? ''}|`);
      throw new DOMException('full', 'QuotaExceededError');
    };
  });
  const setRoom = (room: string) => phone.top.evaluate((text) => localStorage.setItem('room', text), room);
  const tries = () => phone.top.evaluate(() => localStorage.getItem('tries'));
  const lacking = () => phone.top.evaluate(() => window.phone!.store.get('patchUpdateRoom'));

  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  for (const [former, next] of [
    ['敬请期待', '第一版'],
    ['第一版', '第二版'],
  ]) {
    await expect.poll(lacking, { timeout: 20_000 }).toBe('10000000');
    const before = await tries();
    await phone.restart();
    await expectText(phone, former);
    expect(await tries()).toBe(before);
    await setRoom('yes');
    await phone.restart();
    await expectText(phone, next);
    expect(await lacking()).toBe('');
    await setRoom('');
    phone.backoffice.offerPatch(patchWith('第二版'));
    await leaveAndReturn(phone);
  }
});

test('a new package runs in place of the patched old one', async ({ phone }) => {
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await agree(phone);
  await expectText(phone, '第一版');
  phone.backoffice.offerPatch();
  await configure(phone, () => ({ version: '99.0' }));
  await phone.restart();
  await expectText(phone, '敬请期待');
});

test('a patch that is not what the server named is refused, and tried again with the next start', async ({ phone }) => {
  let isWhole = false;
  let downloads = 0;
  await phone.top.context().route('**/update/patch/*', (route) => {
    downloads++;
    return isWhole ? route.continue() : route.fulfill({ body: 'PK' });
  });
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await expect(phone.top.getByText('下载增量更新包失败')).toBeVisible();
  await expectText(phone, '敬请期待');
  isWhole = true;
  await returnAndAsk(phone);
  expect(downloads).toBe(1);
  await phone.restart();
  await expect(confirm(phone)).toBeVisible({ timeout: 20_000 });
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(1);
});

test('an archive that would write outside its folder is left unpacked, and a sound one is taken later', async ({ phone }) => {
  let downloads = 0;
  await phone.top.context().route('**/update/patch/*', (route) => (downloads++, route.continue()));
  phone.backoffice.offerPatch({ ...patchWith('第一版'), '../../../widget/stray.html': 'x' });
  await start(phone);
  await expectText(phone, '敬请期待');
  await expect.poll(() => downloads).toBe(1);
  await returnAndAsk(phone);
  await returnAndAsk(phone);
  expect(downloads).toBe(1);
  expect(await (await phone.page('root')).evaluate(() => device.files.kind('fs://widget/stray.html'))).toBe('none');
  expect(phone.backoffice.appliedPatches).toEqual([]);
  phone.backoffice.offerPatch(patchWith('第一版'));
  await expect.poll(async () => (await leaveAndReturn(phone), confirm(phone).count())).toBe(1);
});

test('a copy that failed or has lost its start page is never used, and is made again', async ({ phone }) => {
  await phone.top.route(unreadable, (route) => route.abort());
  // If the start didn't remove the second file, it would replace the main window.
  phone.backoffice.offerPatch({ ...patchWith('第一版'), 'index_wum.html': 'a page of former times' });
  await start(phone, 'wum');
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(1);
  await phone.restart();
  await expect(phone.top.getByText('更新失败')).toBeVisible({ timeout: 20_000 });
  await expectText(phone, '敬请期待');
  expect(await flags(phone)).toBe('000');

  await phone.top.unroute(unreadable);
  await phone.restart();
  await expectText(phone, '第一版');
  expect(await flags(phone)).toBe('110');
  await (await phone.page('root')).evaluate(() => device.files.remove('fs://widget/start.html'));
  await phone.restart();
  await expectText(phone, '第一版');
});

test('a trial package only shows a patch, and a package that names no start page says so', async ({ phone }) => {
  let changes: object = { debug: '2' };
  await configure(phone, () => changes);
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await phone.expectToast('readDir error:fs://patch/');
  await expect(phone.top.getByText('fs://patch/base/new')).toBeVisible();
  await phone.restart();
  await expectText(phone, '敬请期待');
  expect(phone.backoffice.appliedPatches).toEqual([]);

  changes = { root: 'widget://html/start.html' };
  await phone.restart();
  await expect(phone.top.getByText('路径widget://html/start.html无效！')).toBeVisible();
});

test('no patch is taken from a server that can not prove who it is', async ({ phone }) => {
  phone.backoffice.offerPatch(patchWith('第一版'));
  await configure(phone, ({ update_url }) => ({ update_url: update_url.replace('localhost', 'localhost.update.example') }));
  let isAsked = false;
  await phone.top.context().route('http://localhost.update.example*/**', (route) => {
    isAsked = true;
    return route.abort();
  });
  await start(phone);
  await phone.page('index');
  expect(isAsked).toBe(false);
});
