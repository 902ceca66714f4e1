import { expect, test } from '@playwright/test';
import type { Site } from '../../../device/fixture';
import { openAlone, pageAt, serveCore } from './fixture';

const attack = '<img src=x onerror="document.title=1">&amp;';

let site: Site;
test.beforeAll(async () => {
  site = await serveCore({ 'html/opener': { markup: '<button id="behind">behind</button>' } }, { debug: '3' });
});
test.afterAll(() => site.close());

test('a panel shows texts as texts and ends with one answer', async ({ page: top }) => {
  const page = await openAlone(top, site, 'html/opener');
  const panel = page.getByRole('dialog');
  await page.evaluate((msg) => {
    const ended: string[] = [];
    core.definePage({ ended });
    const { popPanel } = core.VekApiUI;
    popPanel(
      { msg, title: msg, sureText: msg, showClosebtn: true, closeBtnEvent: false },
      () => ended.push('sure'),
      () => ended.push('cancel'),
    );
  }, attack);
  await expect(panel.locator('.vek-comfirm-title, .vek-comfirm-msg, .surebtn')).toHaveText([attack, attack, attack]);
  await expect(page.locator('#behind').click({ trial: true, timeout: 200 }), 'the page behind can be tapped').rejects.toThrow();
  await panel.getByLabel('关闭').click();
  await expect(panel).toHaveCount(0);
  expect(await page.evaluate(() => core.Vek.eval('ended'))).toEqual([]);

  const asked = page.evaluate(async () => {
    const { confirm, alert } = core.VekApiUI;
    return [
      await confirm('one'),
      await confirm('two'),
      await confirm({ html: core.html`<b>three</b>` }),
      await alert('four'),
      await confirm(''),
    ];
  });
  await expect(panel).toBeFocused();
  await top.keyboard.press('Enter');
  await expect(panel).toHaveText(/two/);
  await top.keyboard.press('Escape');
  await expect(panel.locator('b')).toHaveText('three');
  await panel.getByText('取消').click();
  await expect(panel.getByRole('button')).toHaveText(['确定']);
  await panel.getByText('确定').click();
  expect(await asked).toEqual([true, undefined, false, true, undefined]);
  await page.locator('#behind').click();
});

test('a question over the whole window comes back to the page that asked, and who leaves it has not answered', async ({
  page: top,
}) => {
  const page = await openAlone(top, site, 'html/opener');
  for (const [member, name, answers] of [
    ['confirmPop', '取消', [false, 'cancel']],
    ['confirmPop', '确定', [true, 'sure']],
    ['popPanelPop', '关闭', [undefined]],
    ['alertPop', '确定', [true, 'sure']],
    ['confirmPop', 'back', [undefined]],
    ['alertPop', 'back', [true, 'sure']],
  ] as const) {
    const asked = page.evaluate(
      async ([kind, msg]) => {
        const called: string[] = [];
        const panel = { msg, showClosebtn: true, closeBtnEvent: false };
        return [
          await core.VekApiUI[kind](
            panel,
            () => called.push('sure'),
            () => called.push('cancel'),
          ),
          ...called,
        ];
      },
      [member, attack] as const,
    );
    const host = await pageAt(top, 'html/UI/transparent_pop');
    await expect(host.locator('.vek-comfirm-msg')).toHaveText(attack);
    if (name === 'back') await top.evaluate(() => window.phone!.back());
    else await host.getByRole('button', { name }).click();
    expect(await asked).toEqual(answers);
  }
});

test('the app is left only after a yes, and can be asked again', async ({ page: top }) => {
  const page = await openAlone(top, site, 'html/opener');
  await page.evaluate(() => {
    const closed = { times: 0 };
    device.app.close = () => void closed.times++;
    core.definePage({ closed });
  });
  const hosts = () => page.evaluate(() => device.windows.frameNames().length);
  const times = () => page.evaluate(() => core.Vek.eval('closed').times);
  await page.evaluate(() => void [core.VekApiUI.exit(), core.VekApiUI.exit()]);
  await (await pageAt(top, 'html/UI/transparent_pop')).getByText('取消').click();
  await expect.poll(hosts).toBe(0);
  await page.evaluate(() => void core.VekApiUI.exit(() => false));
  await (await pageAt(top, 'html/UI/transparent_pop')).getByRole('button', { name: '确定' }).click();
  await expect.poll(hosts).toBe(0);
  expect(await times()).toBe(0);
  await page.evaluate(() => void core.VekApiUI.exit());
  await (await pageAt(top, 'html/UI/transparent_pop')).getByRole('button', { name: '确定' }).click();
  await expect.poll(times).toBe(1);
});

test('the person sees of a failure what is meant for him; a tester sees all', async ({ page: top }) => {
  for (const debug of ['', '3']) {
    const own = await serveCore({ 'html/opener': {} }, { debug });
    const page = await openAlone(top, own, 'html/opener');
    const report = (...args: unknown[]) =>
      page.evaluate(async (given) => {
        const toasts: string[] = [];
        device.dialogs.toast = ({ text }) => void toasts.push(text);
        (core.VekApiUI.error as any)(...given);
        await new Promise((resolve) => setTimeout(resolve));
        const names = device.windows.frameNames();
        for (const name of names) device.windows.closeFrame(name);
        return [...toasts, ...names.map(() => 'dialog')];
      }, args);
    const dialog = debug === '3' ? ['dialog'] : [];
    const failed = { success: false, msg: 'SQL error' };
    expect.soft(await report(failed, false)).toEqual(dialog);
    expect.soft(await report(failed)).toEqual(dialog);
    expect.soft(await report('查询失败', failed)).toEqual(['查询失败', ...dialog]);
    expect.soft(await report({ success: true, msg: 'MIRA-USER-12:请重试' })).toEqual(['请重试']);
    expect.soft(await report({ success: true, msg: 'MIRA-USER-12:请重试' }, { pop: true })).toEqual(['dialog']);
    expect.soft(await report('text alone')).toEqual([]);
    own.close();
  }
});

test('the back key ends a panel without buttons, and the page may keep its host', async ({ page: top }) => {
  const page = await openAlone(top, site, 'html/opener');
  const back = async () => {
    await pageAt(top, 'html/UI/transparent_pop');
    await top.evaluate(() => window.phone!.back());
  };
  const asked = page.evaluate(() => core.VekApiUI.popPanelPop({ msg: 'wait', button: false }));
  await back();
  expect(await asked).toBeUndefined();

  await page.evaluate(() => {
    const answers = [false, true];
    core.definePage({ answers, mayClose: () => answers.shift() });
    core.VekApiUI.initLayout();
    core.VekApiUI.openPopover('html/UI/transparent_pop', 'host', { callBack: 'mayClose', frameName: '' });
  });
  const state = () => page.evaluate(() => [core.Vek.eval('answers').length, ...device.windows.frameNames()]);
  await (await pageAt(top, 'html/UI/transparent_pop')).locator('#content').dispatchEvent('click');
  await expect.poll(state).toEqual([1, 'host']);
  await back();
  await expect.poll(state).toEqual([0]);
});
