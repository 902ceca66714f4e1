import { expect, test } from '@playwright/test';
import type { Site } from '../../../device/fixture';
import { openAlone, pageAt, serveCore } from './fixture';

let site: Site;
test.beforeAll(async () => {
  const script = `
    const heard = [];
    core.definePage({
      ready() { core.VekApiUI.initLayout(); core.VekApiUI.initLayout(); },
      runs: 0,
      double(number, more) { page.runs++; return [number * 2, more]; },
      async later() { return 'waited'; },
      fail() { throw new Error('broken'); },
    });
    const page = core.definePage({ heard });
    const { wName, fName } = { wName: device.page.window, fName: device.page.frame };
    core.VekApiUI.addEventCallback('news', (data) => heard.push(['mine', data]), wName, fName);
    core.VekApiUI.addEventCallback('news', (data) => heard.push(['all', data]));
    core.VekApiUI.oneEvent('news', (data) => heard.push(['once', data]), wName, fName);`;
  site = await serveCore({ 'html/opener': {}, 'html/other': { script } });
});
test.afterAll(() => site.close());

test('a page calls the functions of another and gets each answer where it asked', async ({ page: top }) => {
  const opener = await openAlone(top, site, 'html/opener');
  await opener.evaluate(() => core.VekApiUI.openPopover('html/other', 'content'));
  await pageAt(top, 'html/other');
  const answers = await opener.evaluate(() => {
    const { callFunction } = core.VekApiUI;
    const calls = [['double', [1, 'a']], ['double', 2], ['later'], ['fail'], ['toString'], ['runs']] as const;
    return Promise.all(calls.map(([name, data]) => callFunction('test', 'content', name, data)));
  });
  expect(answers.slice(0, 3).map(({ data }) => data)).toEqual([[2, 'a'], [4, null], 'waited']);
  expect(answers[3]).toEqual({ status: false, data: '', err: 'broken' });
  expect(answers.slice(4).every(({ status, err }) => !status && err)).toBe(true);

  await opener.evaluate(() => core.VekApiUI.initLayout());
  const frames = await (
    await pageAt(top, 'html/other')
  ).evaluate(async () => {
    await core.VekApiUI.callFunction('test', '', 'VekApiUI.openPopover', ['html/opener', 'over']);
    return device.windows.frameNames();
  });
  expect(frames).toEqual(['content', 'over']);

  const runs = await opener.evaluate(() => core.VekApiUI.callFunction('test', 'content', 'double', 1).then(() => 0));
  expect(runs).toBe(0);
  expect(await (await pageAt(top, 'html/other')).evaluate(() => core.Vek.eval('runs'))).toBe(3);
});

test('an event for one page passes by the others that listen for their own', async ({ page: top }) => {
  const opener = await openAlone(top, site, 'html/opener');
  await opener.evaluate(() => core.VekApiUI.openPopover('html/other', 'content'));
  const other = await pageAt(top, 'html/other');
  await opener.evaluate(() => {
    core.VekApiUI.sendEvent('news', 1, 'test', 'elsewhere');
    core.VekApiUI.sendEvent('news', 2, 'test', 'content');
    core.VekApiUI.sendEvent('news', 3, 'test', '');
    device.events.send('news');
  });
  await expect
    .poll(() => other.evaluate(() => core.Vek.eval('heard')))
    .toEqual([
      ['all', 1],
      ['mine', 2],
      ['all', 2],
      ['once', 2],
      ['mine', 3],
      ['all', 3],
      ['mine', ''],
      ['all', ''],
    ]);
});
