import { expect, test } from '../../../../tools/testing';

test('pictures find their address by kind and size, and give way to a placeholder', async ({ phone }) => {
  const { photo } = phone.backoffice.db.users.find((user) => user.photo)!;
  const page = await phone.open('html/trial/hello');
  await page.evaluate((path) => {
    const { $, loadImageUrl } = core;
    const picture = (attributes: object) =>
      $('<img isload="0">')
        .attr(attributes as JQuery.PlainObject)
        .appendTo(document.body);
    picture({ id: 'user', loadsrc: path, img_type: 'user' });
    picture({ id: 'goods', loadsrc: 'a/b.jpg', img_type: 'style' });
    picture({ id: 'man', loadsrc: '', img_type: 'vip', sex: '男' });
    picture({ id: 'woman', loadsrc: 'gone.jpg', img_type: 'clerk', sex: '2' });
    picture({ id: 'other', loadsrc: './gone.jpg', img_type: 'attachment' });
    $('<div id="ground" class="photo-bg" isload="0" loadsrc="https://shop/a.jpg">').appendTo(document.body);
    loadImageUrl();
  }, photo);
  const source = (id: string) =>
    page.locator(`#${id}`).evaluate((one) => one.getAttribute('src') ?? (one as HTMLElement).style.backgroundImage);
  await expect.poll(() => page.locator('#user').evaluate((one: HTMLImageElement) => one.naturalWidth)).toBeGreaterThan(0);
  expect(await source('ground')).toBe('url("https://shop/a.jpg")');
  expect(await page.locator('#goods').getAttribute('val')).toContain('/UploadFiles/Style/120x160/a/b.jpg');
  await expect.poll(() => source('man')).toContain('css/images/nouserpic1.png');
  await expect.poll(() => source('woman')).toContain('css/images/nouserpic2.png');
  await expect(page.locator('#other')).toBeHidden();

  // A photo that was taken a moment ago can be shown. A photo that can't be shown is replaced by its placeholder, every time.
  await page.evaluate(async () => {
    await device.files.copy('widget://css/images/no_style1.png', 'cache://media/photo.png');
    core.$('#other').attr({ isload: '0', loadsrc: 'cache://media/photo.png' });
    core.loadImageUrl(core.$('#woman').attr('isload', '0'));
    core.loadImageUrl('#other');
  });
  await expect.poll(() => page.locator('#other').evaluate((one: HTMLImageElement) => one.naturalWidth)).toBeGreaterThan(0);
  await expect.poll(() => source('woman')).toContain('css/images/nouserpic2.png');
  await expect(page.locator('#woman')).toBeVisible();

  // The placeholder itself can't be loaded either.
  await page.evaluate(() => {
    const picture = document.querySelector<HTMLImageElement>('#man')!;
    core.onImgError(picture);
    core.onImgError(picture);
  });
  await expect(page.locator('#man')).toBeHidden();
});
