import { expect, test } from '@playwright/test';
import { openAlone, pageAt, serveCore } from './fixture';

test('an address leads to the copy of the app that is in use and to the variant of the version and the edition', async ({
  page: top,
}) => {
  const page = '<h1></h1>';
  const files = Object.fromEntries(
    ['a.html', 'a_6.2.html', 'a_vuq.html', 'b.html', 'b_6.2.html', 'b_6.2_vuq.html', 'c.html', 'c_vuq.html', 'd', 'd_vuq'].map(
      (name) => [name, page],
    ),
  );
  const site = await serveCore({ 'html/opener': {} }, { version: '6.2', channel: 'vuq', packageid: 'p1' }, files);
  const opener = await openAlone(top, site, 'html/opener');
  const swap = (names: string[], patched?: string) =>
    opener.evaluate(
      ([addresses, flag]) => {
        if (flag) device.store.set('patchUpdateSetting', flag);
        return addresses.map(core.VekApiUI.getChannelFile);
      },
      [names, patched] as const,
    );

  expect(
    await swap([
      'widget://a.html',
      'fs://widget/b.html',
      'widget://c.html',
      'widget://d',
      'https://shop/a.html',
      'widget://a.html?v=1.5',
    ]),
  ).toEqual([
    'widget://a_6.2.html',
    'widget://b_6.2_vuq.html',
    'widget://c_vuq.html',
    'widget://d_vuq',
    'https://shop/a.html',
    'widget://a_6.2.html?v=1.5',
  ]);
  expect(await swap(['widget://a.html'], '{"p1@havePatchUpdate":"1"}')).toEqual(['fs://widget/a.html']);
  expect(await swap(['fs://widget/x.html'], '{"p1@havePatch')).toEqual(['widget://x.html']);
  site.close();
});

test('windows and frames know who opened them and lie where the page leaves room', async ({ page: top }) => {
  const markup = '<div id="header" style="height: 50px"></div><div id="content" style="height: 2000px"></div>';
  const site = await serveCore({
    'html/opener': { markup },
    'html/detail': {},
    'html/one': {},
    'html/two': {},
    'html/third': {},
  });
  const opener = await openAlone(top, site, 'html/opener', { menu_id: 'M1' });

  await opener.evaluate(() => {
    const params = { id: 7 };
    core.VekApiUI.openWindow('html/detail?day=2024-03-05', params);
    if (Object.keys(params).length > 1) throw new Error('the caller’s record changed');
  });
  const detail = await pageAt(top, 'html/detail', 'html/detail?day=2024-03-05');
  expect(await detail.evaluate(() => device.page.params)).toEqual({ id: 7, preWin: 'test', preFrame: '', menu_id: 'M1' });
  expect(await detail.evaluate(() => core.VekApi.getQueryString('day'))).toBe('2024-03-05');

  const box = async (address: string) => {
    const frame = await (await pageAt(top, address)).frameElement();
    const [inner, outer] = [await frame.boundingBox(), await (await opener.frameElement()).boundingBox()];
    return { y: inner!.y - outer!.y, height: inner!.height };
  };
  await opener.evaluate(() => {
    core.VekApiUI.openPopover('html/two', 'below');
    core.VekApiUI.openPopover('html/one', 'above', {}, 0, 0, 'auto', 100);
  });
  expect(await box('html/two')).toEqual({ y: 50, height: await opener.evaluate(() => innerHeight) });
  expect(await box('html/one')).toEqual({ y: 0, height: 100 });

  await opener.evaluate(() =>
    core.VekApiUI.openPage('tabs', 'html/opener', ['html/one', { url: 'html/third', frameName: 'second', pageParam: { a: 1 } }], {
      b: 2,
    }),
  );
  const tabs = await pageAt(top, 'html/opener', 'tabs');
  const shown = await tabs.evaluate(() => new Promise((resolve) => core.VekApiUI.pageInit(undefined, resolve)));
  expect(shown).toEqual({ index: 0, name: 'html/one' });
  await tabs.evaluate(() => device.windows.setGroup('tabs', { index: 1 }));
  expect(await (await pageAt(top, 'html/third', 'tabs')).evaluate(() => device.page)).toMatchObject({
    frame: 'second',
    params: { a: 1, b: 2 },
  });
  site.close();
});
