import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { dist } from '../../tools/build';
import { expect, test } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

const excuse = 'error/error';

/** A patch that changes one text of the app. */
const patchWith = (text: string) => ({
  [`${excuse}.html`]: readFileSync(join(dist, 'widget', `${excuse}.html`), 'utf8').replace('敬请期待', text),
});

/** Starts the app from a package without the features: what a patch does to its files is the same for few and many. */
async function start(phone: TestPhone, edition?: string): Promise<void> {
  await phone.top.route('**/widget/files.json', async (route) => {
    const files: string[] = await (await route.fetch()).json();
    await route.fulfill({ json: files.filter((file) => !/^html\/(?!templates)/.test(file)) });
  });
  await phone.start({ edition });
}

/** Makes the package one with these settings. */
const configure = (phone: TestPhone, change: (config: Record<string, string>) => object) =>
  phone.top.route('**/widget/res/config.json', async (route) => {
    const config = await (await route.fetch()).json();
    await route.fulfill({ json: { ...config, ...change(config) } });
  });

const flags = (phone: TestPhone) =>
  phone.top.evaluate(() => Object.values(JSON.parse(window.phone!.store.get('patchUpdateSetting')!)).join(''));
const confirm = (phone: TestPhone) => phone.top.getByRole('button', { name: '马上更新' });
const leaveAndReturn = (phone: TestPhone) => phone.top.evaluate(() => (window.phone!.pause(), window.phone!.resume()));

/** Whether the windows show the text that the patch brought. */
async function expectText(phone: TestPhone, text: string): Promise<void> {
  // Every file of the app is copied before.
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
}

test('a patch becomes part of the app when the person agrees, and so does the next', async ({ phone }) => {
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await confirm(phone).click();
  await expectText(phone, '第一版');
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(1);

  await leaveAndReturn(phone);
  // Scripts are known by their address for a day, and a patch must reach them all the same.
  phone.backoffice.offerPatch({
    'error/script/error.js': 'document.querySelector("#message").textContent = "第二版"',
    // In the package all pages get this one from a file that it is joined into.
    'script/language/lang.js': 'core.Lang.register({ JI_FEN: { "zh-cn": "积点" } })',
  });
  await leaveAndReturn(phone);
  await confirm(phone).click();
  await expectText(phone, '第二版');
  expect(await (await phone.page('index')).evaluate(() => core.Lang.get('JI_FEN'))).toBe('积点');
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(2);
});

test('an app that is killed while it takes in a patch starts whole, and with the patch', async ({ phone }) => {
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await expect(confirm(phone)).toBeVisible();
  phone.backoffice.offerPatch();
  await phone.restart();
  const root = await phone.page('root');
  await expect(root.getByText(/正在检查文件[1-9]/)).toBeVisible();
  await phone.restart();
  await expectText(phone, '第一版');
  await phone.restart();
  await expectText(phone, '第一版');
});

test('an app without room for a patch runs as packaged, and takes the patch when there is room', async ({ phone }) => {
  await phone.top.addInitScript(() => {
    const shelves = IDBObjectStore.prototype;
    const put = Reflect.get(shelves, 'put');
    shelves.put = function (value, key) {
      const isFull = !localStorage.getItem('room') && typeof key === 'string' && key.startsWith('fs/widget/script/');
      if (isFull) throw new DOMException('full', 'QuotaExceededError');
      return put.call(this, value, key);
    };
  });
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await confirm(phone).click();
  await expect(phone.top.getByText('更新失败：存储空间不足')).toBeVisible({ timeout: 20_000 });
  await expectText(phone, '敬请期待');
  await phone.top.evaluate(() => localStorage.setItem('room', 'yes'));
  await phone.restart();
  await expectText(phone, '第一版');
});

test('a new package runs in place of the patched old one', async ({ phone }) => {
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await confirm(phone).click();
  await expectText(phone, '第一版');
  phone.backoffice.offerPatch();
  await configure(phone, () => ({ version: '99.0' }));
  await phone.restart();
  await expectText(phone, '敬请期待');
});

test('a patch that is not what the server named is refused, and tried again', async ({ phone }) => {
  let isWhole = false;
  await phone.top.context().route('**/update/patch/*', (route) => (isWhole ? route.continue() : route.fulfill({ body: 'PK' })));
  phone.backoffice.offerPatch(patchWith('第一版'));
  await start(phone);
  await expect(phone.top.getByText('下载增量更新包失败')).toBeVisible();
  await expectText(phone, '敬请期待');
  isWhole = true;
  await leaveAndReturn(phone);
  await expect(confirm(phone)).toBeVisible();
  await expect.poll(() => phone.backoffice.appliedPatches.length).toBe(1);
});

test('an archive that would write outside its folder is left unpacked, and a sound one is taken later', async ({ phone }) => {
  let downloads = 0;
  await phone.top.context().route('**/update/patch/*', (route) => (downloads++, route.continue()));
  phone.backoffice.offerPatch({ ...patchWith('第一版'), '../../../widget/stray.html': 'x' });
  await start(phone);
  await expectText(phone, '敬请期待');
  await expect.poll(async () => (await leaveAndReturn(phone), downloads)).toBeGreaterThan(1);
  expect(await (await phone.page('root')).evaluate(() => device.files.kind('fs://widget/stray.html'))).toBe('none');
  expect(phone.backoffice.appliedPatches).toEqual([]);
  phone.backoffice.offerPatch(patchWith('第一版'));
  await expect.poll(async () => (await leaveAndReturn(phone), confirm(phone).count())).toBe(1);
});

test('a copy that failed or has lost its start page is never used, and is made again', async ({ phone }) => {
  const unreadable = '**/widget/script/provinces.js';
  await phone.top.route(unreadable, (route) => route.abort());
  // Unless the start removes it, the second file takes the main window's place.
  phone.backoffice.offerPatch({ ...patchWith('第一版'), 'index_wum.html': 'a page of former times' });
  await start(phone, 'wum');
  await confirm(phone).click();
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
