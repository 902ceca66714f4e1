import { expect, test, type Page } from '@playwright/test';
import type { Site } from '../../../device/fixture';
import { openAlone, pageAt, serveCore } from './fixture';

/**
 * Pop-ups that address their answer in the three ways of the app's own: to their own page, to their frame's name, or to
 * nobody in particular.
 */
const chooser = `const { eventName } = device.page.params;
  core.definePage({
    pick: (value) => core.VekApiUI.sendEvent(eventName, value, device.page.window, device.page.frame),
    leave: () => device.windows.closeFrame(),
  });`;
const input = `core.definePage({
    type(value) {
      core.VekApiUI.answer({ index: 1, frameName: device.page.frame, value });
      if (device.page.params.isClose !== '0') device.windows.closeFrame();
    },
  });`;

let site: Site;
test.beforeAll(async () => {
  site = await serveCore({
    'html/opener': {},
    'html/other': {},
    'html/choose': { script: `${chooser}; core.definePage({ leave: () => device.windows.close() });` },
    'html/UI/choose_menu_pop': { script: chooser },
    'html/UI/modal_dialog_input': { script: input },
  });
});
test.afterAll(() => site.close());

/**
 * The `void` keeps the call's result in the page; otherwise `evaluate` would wait for a promise
 * and pass its value back.
 */
const run = async (top: Page, address: string, call: string, window?: string) =>
  (await pageAt(top, address, window)).evaluate((text) => void core.Vek.eval(text), call);

test('each opening gets its own answer, and none when its pop-up was left', async ({ page: top }) => {
  const opener = await openAlone(top, site, 'html/opener');
  await opener.evaluate(() => {
    const { ask, showChooseMenuPop, showInputDialog, openWindow } = core.VekApiUI;
    const answers: unknown[] = [];
    core.definePage({ answers });
    void showChooseMenuPop({}).then((answer) => answers.push(['left', answer]));
    void showInputDialog({}, ({ value }) => answers.push(['typed', value]));
    // This listener checks no target, so it hears the dialogs of both windows, while the callback
    // above gets only "mine".
    core.VekApiUI.addEventCallback('dialog-input-callback', ({ frameName }) => answers.push(['heard', frameName]));
    void ask({ url: 'html/choose', inWindow: true }).then((answer) => answers.push(['window', answer]));
    openWindow('html/other', 'other');
  });
  const other = await pageAt(top, 'html/other', 'other');
  // Both windows now have pop-ups with the same frame names and event names, so only the answer's
  // target tells them apart.
  const asked = other.evaluate(() => Promise.all([core.VekApiUI.showChooseMenuPop({}), core.VekApiUI.showInputDialog()]));
  await run(top, 'html/UI/choose_menu_pop', 'pick({a: 1})', 'other');
  await run(top, 'html/UI/modal_dialog_input', 'type("for other")', 'other');
  expect(await asked).toMatchObject([{ a: 1 }, { value: 'for other' }]);

  await run(top, 'html/UI/modal_dialog_input', 'type("mine")');
  await run(top, 'html/UI/choose_menu_pop', 'leave()');
  await run(top, 'html/choose', 'leave()', 'html/choose');
  const answers = () => opener.evaluate(() => core.Vek.eval('answers').sort());
  // Polling is needed because a closed page counts as unanswered only after a grace period, and an
  // input answer is delayed too. Sorting makes the order of arrival irrelevant.
  await expect.poll(answers).toEqual([
    ['heard', 'inputwin'],
    ['heard', 'inputwin'],
    ['left', undefined],
    ['typed', 'mine'],
    ['window', undefined],
  ]);
});

test('a choice may follow a choice, and a dialog may answer until it is closed', async ({ page: top }) => {
  const opener = await openAlone(top, site, 'html/opener');
  const chosen = opener.evaluate(async () => {
    const { showChooseMenuPop } = core.VekApiUI;
    return [await showChooseMenuPop({ step: 1 }), await showChooseMenuPop({ step: 2 })];
  });
  await run(top, 'html/UI/choose_menu_pop', 'pick({a: 1})');
  const second = async () => (await pageAt(top, 'html/UI/choose_menu_pop')).evaluate(() => device.page.params.step);
  // Both pop-ups have the same address. A pick that reached the first one again would be lost, as
  // its question is already settled, and `chosen` would never resolve.
  await expect(async () => expect(await second()).toBe(2)).toPass();
  await run(top, 'html/UI/choose_menu_pop', 'pick({a: 2})');
  expect(await chosen).toEqual([{ a: 1 }, { a: 2 }]);
  expect(await opener.evaluate(() => device.windows.frameNames())).toEqual([]);

  const tries = opener.evaluate(async () => {
    const values: string[] = [];
    await core.VekApiUI.showInputDialog({ isClose: '0' }, ({ value, frameName }) => {
      values.push(value);
      // With `isClose` "0" the promise settles only once the frame closes, so the callback must
      // close it.
      if (value === 'right') device.windows.closeFrame(frameName);
    });
    return values;
  });
  await run(top, 'html/UI/modal_dialog_input', 'type("wrong")');
  await run(top, 'html/UI/modal_dialog_input', 'type("right")');
  expect(await tries).toEqual(['wrong', 'right']);
});

test('the page remembers its date choice, and a custom range needs both ends', async ({ page: top }) => {
  const opener = await openAlone(top, site, 'html/opener');
  const choose = async (answer: string, name?: string) => {
    const chosen = opener.evaluate((prefix) => core.VekApiUI.chooseDateType({ range: '1', name: prefix }), name);
    const popUp = await pageAt(top, 'html/UI/choose_menu_pop');
    const { value, start } = await popUp.evaluate(() => device.page.params);
    await run(top, 'html/UI/choose_menu_pop', `pick(${answer})`);
    const result = await chosen;
    // Otherwise the next call could find the old pop-up.
    await expect.poll(() => opener.evaluate(() => device.windows.frameNames())).toEqual([]);
    return { value, start, name: result?.name };
  };
  expect(await choose('{type:"3",value:"3",name:"本月",start:"2024-03-01",end:"2024-03-31"}')).toMatchObject({
    value: '1',
    name: '本月',
  });
  expect(await choose('{type:"4",value:"4",name:"",start:"2024-03-05",end:""}')).toEqual({
    value: '3',
    start: '2024-03-01',
    name: undefined,
  });
  // The pop-up still opens with "3" and the old start, so the incomplete range before it wasn't
  // kept.
  expect(await choose('{type:"4",value:"4",name:"",start:"2024-03-05",end:"2024-04-10"}')).toEqual({
    value: '3',
    start: '2024-03-01',
    name: '03/05 - 04/10',
  });
  expect((await choose('{type:"0",value:0}', 'sale_')).value).toBe('1');
  // The number 0 was kept as the text "0", which is truthy; a kept 0 would have fallen back to
  // "1".
  expect((await choose('{type:"2",value:"2"}', 'sale_')).value).toBe('0');
  expect(await opener.evaluate(() => [core.VekApiUI._d_chooseDateType, core.VekApiUI._d_enddate])).toEqual(['4', '2024-04-10']);
});
