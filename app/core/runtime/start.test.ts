/*
 * Starts a small made-up page and checks which files it loads, in which order, and what is in
 * place when its `ready` runs. The scripts note their names in `window.order` as they run, and the
 * style sheets compete for one CSS property, so order and precedence can be read from the page
 * afterwards. The tests vary the channel, the opener's parameters and whether there is a phone at
 * all.
 */
import { expect, test, type Frame } from '@playwright/test';
import { openAlone, serveCore } from '../ui/fixture';

const notes = (name: string) => `(window.order ??= []).push('${name}');`;
const scripts = [
  'html/user/script/menus',
  'html/user/script/menus_tkw',
  'script/common_custom_tkw',
  'script/given',
  'script/given_tkw',
  'html/a/script/page_tkw',
  'script/declared_tkw',
];
/**
 * The sheets set `order` to their place in this list, counted from 1. The computed value thus
 * names the winner: 6 is the page's own add-on sheet.
 */
const sheets = ['css/header', 'css/given', 'css/declared', 'css/declared_tkw', 'html/a/css/page', 'html/a/css/page_tkw'];
/**
 * The declared script also defines `who`, which the page's own must win, and `helper`, which must
 * stay usable. The second registration of JI_FEN adds a language and must not drop the first.
 */
const files = {
  ...Object.fromEntries(scripts.map((name) => [`${name}.js`, notes(name)])),
  ...Object.fromEntries(sheets.map((name, index) => [`${name}.css`, `p { order: ${index + 1} }`])),
  'script/declared.js': `${notes('script/declared')} core.definePage({ who: 'declared', helper: 'declared' });`,
  'script/language/lang.js': `core.Lang.register({ JI_FEN: { 'zh-cn': '返利' } }); core.Lang.register({ JI_FEN: { 'en-us': 'Rebate' } });`,
  'script/settings/setting.js': 'getCustomSettings = () => ({ fromSettings: true });',
};
const page = {
  markup: '<p><lang code="JI_FEN">积分</lang><lang code="NONE">券</lang></p>',
  script: `${notes('html/a/script/page')}
    core.Brel.config({ getPageCss: () => ['css/declared_tkw'], getPageScript: () => ['script/declared', 'script/none', 'script/given'] });
    core.definePage({
      who: 'page',
      ready(config) {
        window.started = { config, rule: getComputedStyle(document.querySelector('p')).order, count: order.length };
      },
    });`,
};

/**
 * A link without the `_t_` stamp yields undefined and so fails the comparison.
 */
const loadedOf = (frame: Frame) =>
  frame.evaluate(() => ({
    scripts: (window as any).order as string[],
    sheets: [...document.querySelectorAll('link')].map(({ href }) => /widget\/(.*)\.css\?_t_=\d+$/.exec(href)?.[1]),
  }));

test('a page has all its files with their add-ons, each once and in order, before it is ready', async ({ page: top }) => {
  const site = await serveCore({ 'html/a/page': page }, { channel: 'corvale' }, files);
  const asked: string[] = [];
  top.on('response', (response) => response.status() === 404 && asked.push(response.url()));
  // The opener may give records with a `url` as well as plain names; the 7 is neither and must be
  // skipped. `script/given` is also declared by the page, yet may run only once.
  const frame = await openAlone(top, site, 'html/a/page', { scripts: [{ url: '/script/given.js' }, 7], csses: ['css/given'] });
  expect(await loadedOf(frame)).toEqual({
    scripts: [
      'html/user/script/menus',
      'html/user/script/menus_tkw',
      'script/common_custom_tkw',
      'script/given',
      'script/given_tkw',
      'html/a/script/page',
      'html/a/script/page_tkw',
      'script/declared',
      'script/declared_tkw',
    ],
    sheets: ['css/header', 'css/declared', 'css/declared_tkw', 'css/given', 'html/a/css/page', 'html/a/css/page_tkw'],
  });
  // 'script/none' is declared but not served, so a missing file must not even be asked for.
  expect(asked.filter((url) => url.includes('/widget/'))).toEqual([]);
  // The count of 9 proves that `ready` ran after all the noted scripts, add-ons included.
  expect(await frame.evaluate(() => (window as any).started)).toEqual({
    config: { channel: 'tkw', _channel: 'corvale', setStatusBarStyle: false, timeout: 0 },
    rule: '6',
    count: 9,
  });
  expect(
    await frame.evaluate(() => [
      core.Vek.eval('who'),
      core.Vek.eval('helper'),
      core.rootUrl,
      core.VekApi.appConfig().fromSettings,
    ]),
  ).toEqual(['page', 'declared', '../../', true]);
  // JI_FEN gets the registered word, while NONE has none and keeps the text from the markup.
  await expect(frame.locator('p')).toHaveText('返利券');
  site.close();
});

test('an opener keeps a page’s own or declared files out', async ({ page: top }) => {
  const site = await serveCore({ 'html/a/page': page }, {}, files);
  // Without its own script the page can't name further files, so the first row loses the declared
  // ones too. Both 0 and '0' switch an option off.
  for (const [params, scripts, sheets] of [
    [{ loadUrlScript: '0', loadUrlCss: 0 }, [], []],
    [{ loadPageScript: 0, loadPageCss: '0' }, ['html/a/script/page'], ['html/a/css/page']],
  ] as const) {
    expect(await loadedOf(await openAlone(top, site, 'html/a/page', params))).toEqual({
      scripts: ['html/user/script/menus', ...scripts],
      sheets: ['css/header', ...sheets],
    });
  }
  site.close();
});

test('a page starts outside the phone too, and no request leaves it', async ({ page: top }) => {
  const site = await serveCore({ 'html/a/page': page }, {}, files);
  // The fake clock must be in place before the page loads, or the 3-second timer of the start
  // would run on real time. Loading goes on after the timer fires, hence the poll.
  await top.clock.install();
  await top.goto(`${site.origin}/app/base/widget/html/a/page.html`);
  await top.clock.runFor(3000);
  await expect.poll(() => top.evaluate(() => (window as any).started?.config)).toEqual({});
  expect(await top.evaluate(() => core.VekApi.invoke('a'))).toMatchObject({ success: false, msg: '获取应用配置信息失败' });
  site.close();
});
