/*
 * Drives the picture viewer, the share pages and the QR code page through a test phone, and judges
 * them by the messages shown, the windows left open and the size of the files made. The tests on
 * sharing first put an oversized picture on the file server with storeLarge, then read back with
 * sharedBytes how small its copy became. Calls that end only after later taps are kept as promises
 * and awaited after those taps.
 */
import type { Frame } from '@playwright/test';
import { expect, tapAgain, tapBar, test, typeIn } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

/** A picture on the file server that is too large for WeChat. */
async function storeLarge(phone: TestPhone, page: Frame): Promise<string> {
  // Runs inside the page, because the canvas and core exist only there. The picture comes back as
  // a data URL, since only serializable values leave evaluate.
  const [noise, address] = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 320 });
    const context = canvas.getContext('2d')!;
    const pixels = context.createImageData(480, 320);
    // Random pixels hardly compress, so the PNG stays large. getRandomValues throws for more than
    // 65536 bytes at once, hence the slices: 480 × 320 × 4 = 614400 bytes take ten calls, the last
    // one for the remaining 24576.
    for (let at = 0; at < pixels.data.length; at += 65536) crypto.getRandomValues(pixels.data.subarray(at, at + 65536));
    context.putImageData(pixels, 0, 0);
    await core.getFileServerURL();
    return [canvas.toDataURL(), core.VekApi.getImage('large.png', 'attachment')];
  });
  // The part after the comma of the data URL is the base64 text of the picture.
  phone.backoffice.db.files.set('Attachment/large.png', {
    type: 'image/png',
    content: Buffer.from(noise!.split(',')[1]!, 'base64'),
  });
  return address!;
}

/** Size of the smaller picture that was made for WeChat. */
const sharedBytes = (page: Frame) =>
  page.evaluate(async () => {
    // Takes the JPEG that comes last by name, so a test that shares several pictures measures only
    // that one.
    const path = device.files
      .list('fs://downloads/image')!
      .filter((file) => file.endsWith('.jpg'))
      .sort()
      .at(-1)!;
    const size = await device.files.size(path);
    // A size that can't be read counts as Infinity, which fails every upper limit instead of
    // passing as a small file.
    return size.ok ? size.bytes : Infinity;
  });

test('pictures are gone through, saved and shared', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const large = await storeLarge(phone, opener);
  // Positions count from 0, so the viewer starts on the large picture and shows 2/2. The missing
  // picture stands before it, to be reached later with the left arrow.
  await opener.evaluate((url) => core.doPhotoBrowser({ images: ['../gone.png', url], activeIndex: 1 }), large);
  const viewer = await phone.page('html/UI/photo_browser');
  await expect(viewer.locator('#place')).toHaveText('2/2');
  await viewer.getByLabel('保存到相册').click();
  await expect(phone.top.getByText('保存图片到相册成功')).toBeVisible();

  await viewer.getByLabel('分享').click();
  await (await phone.page('html/UI/share_type')).getByText('微信好友').click();
  await expect(phone.top.getByText('发送到：微信好友')).toBeVisible();
  await phone.top.getByText('已发送').click();
  await expect(phone.top.getByText('分享成功')).toBeVisible();
  expect(await sharedBytes(viewer)).toBeLessThanOrEqual(300 * 1024);

  // The share page was in front until now, so this works only if the viewer took the focus back
  // when it was shown again.
  await phone.top.keyboard.press('ArrowLeft');
  await expect(viewer.locator('#place')).toHaveText('1/2');
  await expect(viewer.getByText('图片加载失败')).toBeVisible();
  await viewer.getByLabel('保存到相册').click();
  await expect(phone.top.getByText('保存失败')).toBeVisible();
  // Without tapClose a tap leaves the viewer open and only hides the bar.
  await viewer.locator('.swiper').click();
  await expect(viewer.locator('.bar')).toHaveCSS('opacity', '0');

  const page = await phone.open('html/trial/openers');
  await page.evaluate(() => core.doPhotoBrowser({ images: ['widget://css/images/nouserpic2.png'], tapClose: true }));
  // Both viewers have the same page path, so the earlier one is passed along to tell them apart.
  await (await phone.page('html/UI/photo_browser', [viewer])).locator('.swiper').click();
  await expect.poll(() => phone.windows()).toEqual(['test']);
});

test('a picture that the album refuses is not said to be saved', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  await opener.evaluate(() => core.doPhotoBrowser({ images: ['widget://css/images/nouserpic2.png'] }));
  const viewer = await phone.page('html/UI/photo_browser');
  // Replaced in the viewer's own frame, and before the tap on save. The refusal is a resolved
  // result with ok false, not a rejection. The void keeps the assigned function from becoming the
  // result of evaluate.
  await viewer.evaluate(() => void (device.media.saveToAlbum = () => Promise.resolve({ ok: false, error: '没有权限' })));
  await viewer.getByLabel('保存到相册').click();
  await expect(phone.top.getByText('保存失败')).toBeVisible();
  // Checked after the failure message is visible. Any earlier, it would pass merely because
  // nothing had been shown yet.
  await expect(phone.top.getByText('保存图片到相册成功')).toBeHidden();
});

test("a link goes to WeChat with a small picture, or with none when that can't be had", async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const large = await storeLarge(phone, opener);
  const link = { shareType: 'webpage', title: '新品', contentUrl: 'https://shop.cn/1', hideCopy: true } as const;
  const share = (more: object) => opener.evaluate((record) => core.VekApiUI.doWxShare(record), { ...link, ...more });
  // Not awaited here: the promise settles only after the taps below, and awaiting it now would
  // block the test.
  const shared = share({ thumb: large });
  const chooser = await phone.page('html/UI/share_type');
  await expect(chooser.getByText('复制链接')).toBeHidden();
  await chooser.getByText('微信朋友圈').click();
  // Answering that nothing was sent leaves the chooser usable and the promise open, so the same
  // share can be tried again.
  await phone.top.getByText('没有发送').click();
  await tapAgain(chooser.getByText('微信朋友圈'));
  await phone.top.getByText('已发送').click();
  expect(await shared).toEqual({ success: true, msg: '分享成功' });
  // The limit for a link's picture is 32768 bytes, far below the 307200 for a shared picture.
  expect(await sharedBytes(opener)).toBeLessThanOrEqual(32 * 1024);

  // No file is stored under this address, so the link has to go out without a picture. The given
  // scene leads straight to the chat, with no chooser to tap.
  const atOnce = share({ thumb: `${large}.gone`, scene: 'session' });
  await expect(phone.top.getByText('发送到：微信好友')).toBeVisible();
  await phone.top.getByText('已发送').click();
  expect(await atOnce).toBeTruthy();
});

test('a link is worded before it is shared', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const shared = opener.evaluate(() =>
    core.VekApiUI.openWxShareLinkPop({ url: 'https://shop.cn/1', title: '旧标题', description: '描述' }),
  );
  const editor = await phone.page('html/UI/wxshare');
  // A title of blanks alone must be refused like an empty one, and the editor must stay open for
  // the next attempt.
  await editor.getByLabel('标题').fill(' ');
  await editor.getByText('分享', { exact: true }).click();
  await expect(phone.top.getByText('分享标题内容不能为空')).toBeVisible();
  // The share goes on from typeIn itself; no second tap on the share button follows.
  await typeIn(editor.getByLabel('标题'), '新标题');
  await expect(phone.top.getByText('新标题')).toBeVisible();
  await phone.top.getByText('已发送').click();
  expect(await shared).toBe(true);
});

test('where to share can be asked alone', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const target = opener.evaluate(() => core.VekApiUI.getWxShareType());
  await (await phone.page('html/UI/share_type')).getByText('微信朋友圈').click();
  expect(await target).toBe('timeline');
});

test('a QR code is drawn to be scanned, and can be kept', async ({ phone }) => {
  const params = {
    code_url: 'https://shop.cn/invoice?id=1',
    qr_hint: '扫码开电子发票',
    rightBtnText: [{ text: '保存', val: 'save' }],
  };
  const page = await phone.open('html/UI/qr_code', { params, title: '开电子发票' });
  await expect(page.getByAltText('二维码')).toBeVisible();
  await tapBar(phone, '保存');
  await expect(phone.top.getByText('二维码图片已经保存到系统相册')).toBeVisible();
  // The empty code_url stands after the spread, so it replaces the one in params. With nothing to
  // draw, saving must report a failure.
  const empty = await phone.open('html/UI/qr_code', { params: { ...params, code_url: '' }, title: '开电子发票' });
  await expect(empty.getByAltText('二维码')).toBeHidden();
  await tapBar(phone, '保存');
  await expect(phone.top.getByText('保存二维码图片失败')).toBeVisible();
});
