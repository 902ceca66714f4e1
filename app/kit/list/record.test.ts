import { expect, test } from '../../../tools/testing';

test('a detail page shows its record as text, says when there is none, and tries again after a failure', async ({ phone }) => {
  let reply: unknown = new Response('', { status: 200 });
  phone.answer('trial.record', () => reply);
  const page = await phone.open('html/trial/record', { params: { id: '7' } });
  await expect(page.locator('.nodata.failed')).toContainText('查询数据失败');
  reply = { USER_NAME: '<b>林</b>' };
  await page.getByText('重试').click();
  await expect(page.locator('.name')).toHaveText('<b>林</b>');
  expect(phone.requests('trial.record').at(-1)).toMatchObject({ id: '7' });

  reply = [];
  await expect((await phone.open('html/trial/record')).locator('.nodata')).toHaveText('没有找到');
});
