/*
 * Checks sharing to WeChat at two levels: `doShare`, with a simulated WeChat on the device, and
 * the functions that first open a window for the user. For the latter, small scripts replace the
 * share page and the link editor; they answer through events and then close themselves. A request
 * therefore has to stay pending while the test works in the other window, and is awaited only
 * afterwards. All tests use one site, which is closed after the last.
 */
import { expect, test, type Frame, type Page } from '@playwright/test';
import type { Site } from '../../../device/fixture';
import type { Outcome } from '../../../device/contract';
import { openAlone, pageAt, serveCore } from './fixture';

/** Takes the place of the share page, in the window that the app opens for it. */
const shareWindow = `
  const { shareObj, beginShareEventName, eventName } = device.page.params;
  core.definePage({
    share() {
      device.events.send(beginShareEventName, { ...shareObj, scene: 'session' });
      device.events.send(eventName, { res: true, error: { success: true, msg: '分享成功' } });
      device.windows.close();
    },
    leave: () => device.windows.close(),
  });`;
const editor =
  "core.definePage({ share: () => { device.events.send('onShareLink', { title: 'new', description: '' }); device.windows.closeFrame(); } });";

let site: Site;
test.beforeAll(async () => {
  site = await serveCore({ 'html/opener': {}, base: { script: shareWindow }, 'html/UI/wxshare': { script: editor } });
});
test.afterAll(() => site.close());

/**
 * The inner `void` drops the result, so that the call doesn't wait for a window that is closing
 * itself.
 */
const tap = async (top: Page, address: string, call: string, window?: string) =>
  (await pageAt(top, address, window)).evaluate((text) => void core.Vek.eval(text), call);

/** Shares a record while WeChat answers with `outcome`. Returns what WeChat got and what the page was told. */
const share = (page: Frame, record: object, outcome: (Outcome & { code?: number }) | null) =>
  page.evaluate(
    async ([given, answer]) => {
      const sent: any[] = [];
      const told: unknown[] = [];
      // A null outcome stands for a phone without WeChat.
      device.share.installed = () => !!answer;
      device.share.send = async (request) => {
        sent.push(request);
        // Keeps the first share under way while the second is requested, so that the two really
        // overlap.
        await new Promise((resolve) => setTimeout(resolve, 20));
        return answer!;
      };
      const { doShare } = core.VekWX;
      const begin = () => told.push('begin');
      // Both calls start in the same turn, before either has an answer. If the second weren't
      // turned away, `sent` and `told` would hold everything twice.
      const all = [1, 2].map(() =>
        doShare({ ...given, beginShareEventName: begin } as any, (done, { msg }) => told.push(done, msg)),
      );
      await Promise.all(all);
      return { sent: sent.map(({ kind, to }) => `${kind} ${to}`), told };
    },
    [record, outcome] as const,
  );

test('WeChat gets one share at a time, and its answer is told as it is', async ({ page: top }) => {
  const page = await openAlone(top, site, 'html/opener');
  const link = { shareType: 'webpage', contentUrl: 'https://shop' };
  // Without a `scene` the share goes to the timeline.
  expect(await share(page, link, { ok: true })).toEqual({ sent: ['link timeline'], told: ['begin', true, '分享成功'] });
  expect(await share(page, { shareType: 'image', scene: 'session' }, { ok: false, error: '', cancelled: true })).toEqual({
    sent: ['picture session'],
    told: ['begin'],
  });
  // The code 4 decides the message; the device's own text "denied" isn't shown. A cancelled share,
  // as above, doesn't call the callback at all.
  expect(await share(page, link, { ok: false, error: 'denied', code: 4 })).toMatchObject({ told: ['begin', false, '授权拒绝'] });
  // The record's field names are found in any letter case. An outcome with code 2 is treated like
  // a cancelled one, even without the `cancelled` mark.
  expect(await share(page, { SHARETYPE: 'music' }, { ok: false, error: '', code: 2 })).toEqual({
    sent: ['music timeline'],
    told: ['begin'],
  });
  expect(await share(page, {}, { ok: true })).toEqual({ sent: [], told: [] });
  // Here both calls are answered, since no share gets under way that could block the second, and
  // `begin` isn't reported.
  expect(await share(page, link, null)).toEqual({ sent: [], told: [false, '请先安装微信客户端', false, '请先安装微信客户端'] });
  expect((await share(page, { shareType: 'fax' }, { ok: true })).told).toContain('不支持的分享类型');
});

test('the page learns of a share that was made, and of none that was left', async ({ page: top }) => {
  const page = await openAlone(top, site, 'html/opener');
  // Returns a promise that settles only when the share window has closed, so the test must use
  // that window before awaiting it.
  const ask = () =>
    page.evaluate(async () => {
      const told: unknown[] = [];
      const result = await core.VekApiUI.doWxShare(
        { shareType: 'text', text: 'hello' },
        (done, { msg }) => told.push(done, msg),
        ({ scene, text }) => told.push(scene, text),
      );
      return [...told, result?.success];
    });
  const left = ask();
  await tap(top, 'base', 'leave()', 'wxShareType');
  // The window closed without an answer: neither callback ran, and the single entry is the missing
  // result.
  expect(await left).toEqual([undefined]);
  const shared = ask();
  await tap(top, 'base', 'share()', 'wxShareType');
  // First comes the record as the share page sent it, with the `scene` chosen there, then the
  // callback's two values, and last `success` from the returned result.
  expect(await shared).toEqual(['session', 'hello', true, '分享成功', true]);

  const edited = page.evaluate(() => core.VekApiUI.openWxShareLinkPop({ url: 'https://shop', title: 'old' }));
  await tap(top, 'html/UI/wxshare', 'share()');
  const { shareObj } = await (await pageAt(top, 'base', 'wxShareType')).evaluate(() => device.page.params);
  // The edited title has replaced "old", `url` has become `contentUrl`, and `scene` has its
  // default "session", as the link named none.
  expect(shareObj).toMatchObject({ title: 'new', contentUrl: 'https://shop', shareType: 'webpage', scene: 'session' });
  await tap(top, 'base', 'share()', 'wxShareType');
  expect(await edited).toBe(true);
});
