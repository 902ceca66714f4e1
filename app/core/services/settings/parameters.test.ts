/*
 * Checks how settings of the server become addresses and texts, and what the phone keeps of them.
 * The first test is one sequence: its later steps rely on what earlier ones stored, until
 * `doRelogWork` empties it, and the recorded codes tell which calls reached the server. The second
 * test has the server refuse.
 */
import { Refusal } from '../../../../backoffice';
import { expect, test } from '../../../../tools/testing';

const service = 'miraBillsService.archives.QuerySysParameterService';

test('addresses of the server are read once, joined with paths, and forgotten with the user', async ({ phone }) => {
  const values: Record<string, string> = { 6001: 'http://files', 1070: 'shop.example/', 1072: 'index_my', 5013: 'false' };
  // A code without a value, such as 5012, is answered with "空", which the reader turns into "".
  phone.answer(service, ({ text }) => values[text('param_code')] ?? '空');
  const page = await phone.open('html/trial/hello');
  const asked = () => phone.requests(service).map((one) => one.param_code);

  expect(
    await page.evaluate(async () => {
      const roots: string[] = [];
      const note = (root: string) => roots.push(root);
      await core.getFileServerURL([note, note]);
      await core.getFileServerURL(note);
      return roots;
    }),
  ).toEqual(['http://files', 'http://files', 'http://files']);
  expect(
    await page.evaluate(() =>
      Promise.all([core.getWXShopUrl('Vip/Bind'), core.getSystemParameter('5012', '1'), core.getSystemParameter('5013')]),
    ),
  ).toEqual(['http://shop.example/Vip/Bind', '', 'false']);
  expect(await page.evaluate(() => core.getWXShopUrl('/Items/Index?a=1'))).toBe('http://shop.example/Items/Index?a=1');
  // The second call reads the setting again, finds the same address and gives undefined; the third
  // is answered from storage. That makes two requests for 1072.
  expect(
    await page.evaluate(async () => [
      await core.getIndexUrl(),
      await core.getIndexUrl(undefined, true),
      await core.getIndexUrl(),
    ]),
  ).toEqual(['fs://widget/html/index_my.html', undefined, 'fs://widget/html/index_my.html']);
  expect(asked()).toEqual(['6001', '1070', '5012', '5013', '1072', '1072']);

  await page.evaluate(async () => {
    await device.secrets.set(`password:${core.VekApi.getLoginUser()._usercode}`, 'secret');
    core.setStorageSetting('sound', 'off');
    // An explicit undefined still counts as a second argument, so only "light" is left out of the
    // JSON. With the key alone, the text "light" would replace all settings.
    core.setStorageSetting('light', undefined);
    await core.doRelogWork();
    await core.getFileServerURL();
  });
  expect(asked().at(-1)).toBe('6001');
  // "sound" outlives the change of user because `doRelogWork` doesn't clear the key "setting".
  expect(
    await page.evaluate(() => [core.checkLogin(() => {}), core.VekApi.getLoginUser(), core.getStorageSetting('sound')]),
  ).toEqual([false, {}, 'off']);
});

test('a setting that can’t be read is reported, and nobody goes on without it', async ({ phone }) => {
  phone.answer(service, () => {
    throw new Refusal('参数服务维护中');
  });
  const page = await phone.open('html/trial/hello');
  const told = await page.evaluate(async () => {
    const notes: unknown[] = [];
    // The reason is noted while the call is still awaited, so it stands before the undefined that
    // the call returns.
    notes.push(
      await core.getSystemParameter(
        '5012',
        '1',
        () => notes.push('called'),
        (message) => notes.push(message),
      ),
    );
    void core.getSystemParameter('5013', () => notes.push('called'));
    return notes;
  });
  expect(told).toEqual(['参数服务维护中', undefined]);
  await expect(phone.top.getByText('参数服务维护中')).toBeVisible();
});
