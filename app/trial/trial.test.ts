import { expect, test } from '../../tools/testing';
test('hello', async ({ phone }) => {
  const t0 = Date.now();
  const page = await phone.open('html/trial/hello');
  console.log('open', Date.now() - t0);
  await expect(page.locator('#name')).not.toBeEmpty();
  await page.getByText('你好').click();
  await phone.top.screenshot({ path: '/tmp/hello.png' });
});
