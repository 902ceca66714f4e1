/*
 * Runs core pages in a browser and checks how their markup, the loading overlay, toasts and the
 * debug button behave. Each test serves its own site, opens a page on it, acts as a user would or
 * calls `core.VekApiUI`, and closes the site at the end. The sample page writes what its functions
 * get into `heard`. `take()` empties that list as it returns it, so a check sees just what
 * happened since the previous one, and the checks depend on their order.
 */
import { expect, test } from '@playwright/test';
import { openAlone, pageAt, serveCore } from './fixture';

const markup = `
  <ul>
    <li class="row" tap="open"><b>first</b> <button tap="remove">remove</button></li>
    <li class="row" tap="open" repeat>second</li>
    <li class="row"><input tap="open"></li>
  </ul>
  <div class="input-con">
    <div class="ipt-panel"><input class="ipt" onvekinput="typed"></div>
    <i class="search-ico"></i><i class="delete-ico"></i>
    <i class="slide-ico" onVekSlide="slid">more</i>
    <div class="vek-slide-con" style="display: none">panel</div>
  </div>
  <div class="input-con"><div class="ipt-panel"><textarea class="ipt"></textarea></div></div>`;
/**
 * `ready` lays the page out twice on purpose: a later call may add `onAllTaskDoned`, and nothing
 * may be bound twice. Each row gets its index as its record, so an entry shows which row was
 * meant. `open` is a method and not an arrow function because it compares its own `this` with the
 * element.
 */
const script = `
  const heard = [];
  const page = core.definePage({
    heard,
    ready() {
      core.VekApiUI.initLayout();
      core.VekApiUI.initLayout({ onAllTaskDoned: () => heard.push('requests done') });
      core.$('.row').each((index, row) => core.$(row).data('record', { index }));
    },
    open(record, element) { heard.push(['open', record.index, this === element]); },
    remove(record, element, event) { heard.push(['remove', record.index, event.type]); },
    typed: (value) => heard.push(['typed', value]),
    slid: (state) => heard.push(['slid', state]),
    doSearch: (value) => heard.push(['search', value]),
    take: () => heard.splice(0),
  });`;

test('the page’s markup names what a tap, a key and a text do', async ({ page: top }) => {
  const site = await serveCore({ 'html/page': { markup, script } }, { debug: '1' });
  const page = await openAlone(top, site, 'html/page');
  const heard = () => page.evaluate(() => core.Vek.eval('take()'));

  await page.getByText('first').dblclick();
  await page.getByText('second').dblclick();
  await page.getByText('remove').click();
  // A double click opens the first row once, but the second row twice, as that has `repeat`. The
  // click on the button inside the first row adds only `remove`: the tap doesn't go on to the
  // row's own `open`.
  expect(await heard()).toEqual([
    ['open', 0, true],
    ['open', 1, true],
    ['open', 1, true],
    ['remove', 0, 'click'],
  ]);

  await page.locator('body').press('Tab');
  await page.locator('li').first().press('Enter');
  await page.locator('li').nth(1).press(' ');
  await page.getByText('remove').press('Enter');
  // Enter and the space key count as a tap on a row. On the button, Enter arrives as an event of
  // type `click`, and again the row around it stays unopened.
  expect(await heard()).toEqual([
    ['open', 0, true],
    ['open', 1, true],
    ['remove', 0, 'click'],
  ]);

  const box = page.locator('input.ipt');
  await box.pressSequentially('a');
  await expect(page.locator('.search-ico, .delete-ico')).toHaveClass([/show/, /show/]);
  // With this Enter the user takes over a suggestion of the input method.
  await box.evaluate((element) => {
    // The two codes differ, so a search that looked at the keyup alone would start here. The list
    // below has a single `search` entry, the one from the real Enter that follows.
    for (const [name, keyCode] of [
      ['keydown', 229],
      ['keyup', 13],
    ] as const)
      element.dispatchEvent(new KeyboardEvent(name, { keyCode }));
  });
  await box.press('Enter');
  await expect(box).not.toBeFocused();
  await box.fill('');
  await expect(page.locator('.delete-ico')).not.toHaveClass(/show/);
  await page.locator('textarea').press('Enter');
  // Emptying the box is reported as a text too, hence the second `typed`. The Enter in the
  // textarea leaves no entry, since there it belongs to the text.
  expect(await heard()).toEqual([
    ['typed', 'a'],
    ['search', 'a'],
    ['typed', ''],
  ]);

  await page.locator('.slide-ico').click();
  await expect(page.getByText('panel')).toBeVisible();
  // The event is sent straight to the mask, so it doesn't matter what lies over the point where a
  // mouse would click.
  await page.locator('.vek-slide-con-mask').dispatchEvent('click');
  await expect(page.getByText('panel')).toBeHidden();
  await expect(page.locator('.vek-slide-con-mask')).toHaveCount(0);
  // The state comes as a string, "1" for opened and "0" for closed. Closing by the mask is
  // reported just like a change made with the icon.
  expect(await heard()).toEqual([
    ['slid', '1'],
    ['slid', '0'],
  ]);
  // The level "1" isn't enough for the debug button; the last test gets it with "3".
  await expect(page.locator('#_debug')).toHaveCount(0);
  site.close();
});

test('the loading overlay stays until the last request has ended', async ({ page: top }) => {
  const site = await serveCore({ 'html/page': { markup, script } });
  const page = await openAlone(top, site, 'html/page');
  // Holds one function for each request that has arrived. The request is answered when its
  // function is called, so the test decides when each one ends.
  const ends: (() => void)[] = [];
  await top.route('**/api/*', async (route) => {
    await new Promise<void>((resolve) => ends.push(resolve));
    await route.fulfill({ body: '{}' });
  });
  const overlay = page.getByRole('status');
  await page.evaluate(() => {
    // The second `show` replaces the text of the first. Both requests call `hide(0)` when they
    // end, so the first `hide` comes while the other request is still under way.
    const { loader } = core.VekApiUI;
    loader.show('<b>one</b>');
    loader.show('正在登录中...');
    for (const name of ['a', 'b']) void core.VekApi.post(`/api/${name}`, {}, () => loader.hide(0));
  });
  await expect(overlay).toHaveText('正在登录中...');
  // Both requests must have arrived before the first is let go; otherwise it could be the last one
  // open, and the overlay would rightly vanish.
  await expect.poll(() => ends.length).toBe(2);
  ends[0]();
  // Gives the first `hide` time to take effect, as an overlay that is about to close would still
  // pass a check made at once.
  await page.waitForTimeout(300);
  await expect(overlay).toBeVisible();
  ends[1]();
  await expect(overlay).toBeHidden();
  expect(await page.evaluate(() => core.Vek.eval('take()'))).toEqual(['requests done']);
  site.close();
});

test('a toast takes its time, place and callback in any of the usual orders', async ({ page: top }) => {
  const site = await serveCore({ 'html/page': {} });
  const page = await openAlone(top, site, 'html/page');
  const shown = await page.evaluate(async () => {
    const requests: unknown[] = [];
    device.dialogs.toast = ({ duration, at, global }) => void requests.push([duration, at, global]);
    const toast = core.VekApiUI.showToast as (...args: unknown[]) => Promise<void>;
    for (const rest of [[], [1000], ['top'], ['1500'], [2000, 'bottom'], [null, '1500', null, true], [null, 500, 'nowhere']])
      void toast('text', ...rest);
    // A toast without a text still settles its promise but makes no request: nine calls lead to
    // eight entries below.
    await toast(undefined);
    // The callback stands where a duration could be. The promise around it settles only if the
    // callback is really called.
    await new Promise<void>((resolve) => void toast('text', resolve, 0));
    return requests;
  });
  // The defaults are 3000 and "middle". A duration may be a string of digits, null is skipped,
  // `true` makes the toast global, and the unknown place "nowhere" falls back to "middle".
  expect(shown).toEqual([
    [3000, 'middle', false],
    [1000, 'middle', false],
    [3000, 'top', false],
    [1500, 'middle', false],
    [2000, 'bottom', false],
    [1500, 'middle', true],
    [500, 'middle', false],
    [0, 'middle', false],
  ]);
  site.close();
});

test('a tester opens the requests of a window from its content', async ({ page: top }) => {
  const site = await serveCore({ 'html/opener': {}, 'html/page': { markup, script }, base: {} }, { debug: '3' });
  const opener = await openAlone(top, site, 'html/opener');
  await opener.evaluate(() => {
    // The outer `items` is empty and the entry lies under `winItems`, so the check at the end
    // shows that the button passes on the history of one window and not the common list.
    device.store.set('_invokeHistory_', JSON.stringify({ items: [], winItems: { test: { items: [{ method: 'mine' }] } } }));
    core.VekApiUI.openPopover('html/page', 'content');
  });
  const page = await pageAt(top, 'html/page');
  await page.evaluate(() => core.VekApiUI.initLayout());
  await page.locator('#_debug').click();
  const { params } = await (await pageAt(top, 'base', 'debugwin')).evaluate(() => device.page);
  expect(params).toMatchObject({ content: 'html/UI/invoke_history', invoke_history: { items: [{ method: 'mine' }] } });
  site.close();
});
