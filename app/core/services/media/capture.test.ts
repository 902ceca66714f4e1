import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('the person takes a video or picks a photo, and may leave without either', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const capture = (kind: 'video' | '1') => page.evaluate((type) => core.getPhotoOrVideo(null, null, type), kind);
  const tap = (name: string) => phone.top.getByRole('button', { name, exact: true }).click();

  const filmed = capture('1');
  await tap('录视频');
  await tap('视频 1');
  await tap('完成');
  expect(await filmed).toMatchObject({ mediaType: 'video', duration: expect.any(Number) });

  const photo = page.evaluate(() => core.getPhoto());
  await tap('相 册');
  await tap('照片 2');
  await tap('完成');
  expect(await photo).toMatchObject({ mediaType: 'pic', path: expect.stringMatching(/\.jpg$/) });

  const left = capture('1');
  await expect(phone.top.getByRole('button', { name: '相 册' })).toBeHidden();
  await tap('取消');
  expect(await left).toBeUndefined();
});

test('a video is known by its ending in any letter case, and a folder’s name says nothing', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const kinds = await page.evaluate(
    async (paths) => {
      const found = [];
      for (const path of paths) {
        device.media.pick = async () => ({ ok: true, items: [{ path, type: 'picture' }] });
        found.push((await core.getPhotoOrVideo({ sourceType: 'album' }, null, 'all'))!.mediaType);
      }
      return found;
    },
    ['fs://a.MP4', 'fs://a.MOV', 'fs://a.mp4/b.jpg'],
  );
  expect(kinds).toEqual(['video', 'video', 'pic']);
});

test('a scanned code names its goods; a web address opens in a window of its own, without the phone', async ({ phone }) => {
  const sku = phone.backoffice.db.skus[7]!;
  const page = await phone.open('html/trial/hello');
  const scan = async (code: string) => {
    await phone.top.evaluate((text) => window.phone!.simulated.code(text), code);
    return page.evaluate(() => new Promise((resolve) => void core.openScanner('9', (key, type) => resolve([key, type]))));
  };
  const release = phone.hold('B384');
  const scanned = scan(sku.barcode);
  // Without the overlay the clerk would think that nothing has happened, and scan again.
  await expect(page.getByRole('status')).toBeVisible();
  release();
  expect(await scanned).toEqual([sku.id, 0]);
  await expect(page.getByRole('status')).toBeHidden();
  expect(await scan(`https://shop.example/item?clothind_id=${sku.styleId}&x=1`)).toEqual([sku.styleId, 1]);
  expect(await scan('NOBODY KNOWS')).toEqual(['NOBODY KNOWS', '9']);
  expect(await phone.windows()).toEqual(['test']);
  const address = 'https://evil.example/?a=1';
  await phone.top.route(address, (route) => route.fulfill({ contentType: 'text/html;charset=utf-8', body: '<p>您好</p>' }));
  // A QR code holds more in capitals, so many are printed that way.
  const printed = address.replace('https', 'HTTPS');
  expect(await scan(printed)).toEqual([printed, '9']);
  await expect.poll(() => phone.windows()).toEqual(['test', printed]);
  const shown = () => phone.top.frames().find((frame) => frame.url() === address);
  await expect.poll(() => shown()?.getByText('您好').isVisible()).toBe(true);
  expect(await shown()!.evaluate(() => typeof device)).toBe('undefined');
});

test('the position has an address, or a reason why not', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const at = (position: { longitude: number; latitude: number } | null) =>
    phone.top.evaluate((to) => window.phone!.simulated.position(to), position);
  const locate = () => page.evaluate(() => new Promise<any>((resolve) => void core.getLocation(resolve, resolve)));
  await at({ longitude: 120.1642, latitude: 30.2541 });
  expect(await locate()).toMatchObject({ lon: 120.1642, city: '杭州市', streetName: '延安路', streetNumber: '258号' });
  await at({ longitude: 0, latitude: 0 });
  expect(await locate()).toEqual({ lon: 0, lat: 0, code: 3, msg: '没有找到检索结果' });
  await phone.network('lost');
  expect(await locate()).toMatchObject({ code: 5, msg: '网络连接错误' });
  await phone.network('good');
  await at(null);
  expect(await locate()).toEqual({ msg: '暂时无法定位' });
  const weather = await page.evaluate(() => core.getWeather('杭州'));
  expect(weather.data.showapi_res_body.f1.day_weather_pic).toContain('.svg');
});

test('what the app may not use is said where somebody wants it', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await phone.top.evaluate(() => window.phone!.simulated.permissions(['camera', 'location'], false));
  expect(await page.evaluate(() => core.getPhoto({ sourceType: 'camera' }))).toBeUndefined();
  await expect(phone.top.getByText('没有允许使用相机')).toBeVisible();
  void page.evaluate(() => core.getLocation());
  await expect(phone.top.getByText('定位失败: 没有允许使用位置')).toBeVisible();
});

test("a video of the server is loaded into the app's own folder and played", async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  phone.backoffice.db.files.set('Attachment/film.mp4', { type: 'video/mp4', content: Buffer.from('film') });
  const played = await page.evaluate(async () => {
    const urls: string[] = [];
    device.media.playVideo = async ({ url }) => void urls.push(url);
    await core.doPlayVideo('fs://own.mp4');
    await core.doPlayVideo('../../UploadFiles/Attachment/film.mp4');
    await device.files.write('fs://own.mp4', new Blob(['own']));
    const [{ fileUrl }] = await core.VekUploader.upload('fs://own.mp4', '14');
    await core.doPlayVideo(fileUrl!);
    await core.doPlayVideo(fileUrl!);
    await core.doPlayVideo('film.mp4');
    await core.doPlayVideo('a/film.mp4');
    return urls;
  });
  const uploaded = expect.stringMatching(/^fs:\/\/downloads\/video\/Attachment\/\w+\.mp4$/);
  expect(played).toEqual([
    'fs://own.mp4',
    'fs://downloads/video/UploadFiles/Attachment/film.mp4',
    uploaded,
    uploaded,
    'fs://downloads/video/film.mp4',
  ]);
  await expect(phone.top.getByText('下载视频失败')).toBeVisible();
});

test("the user's name covers the page", async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => core.Brel.getWaterMark());
  await expect(page.locator('.water-mask').first()).toContainText('林静怡[clerk]');
  expect(await page.locator('.water-mask').count()).toBeGreaterThan(10);
});
