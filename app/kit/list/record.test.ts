/*
 * Checks what a record's place shows after a record, an empty answer and a failure, and when the
 * old content may stay.
 */
import { expect, test } from '../../../tools/testing';

test('a detail page shows its record as text, says when there is none, and tries again after a failure', async ({ phone }) => {
  // The closure reads `reply` at each request, so a new value changes the next answer.
  let reply: unknown = new Response('', { status: 200 });
  phone.answer('trial.record', () => reply);
  const page = await phone.open('html/trial/record', { params: { id: '7' } });
  await expect(page.locator('.nodata.failed')).toContainText('没有收到答复');
  reply = { USER_NAME: '<b>林</b>' };
  await page.getByText('重试').click();
  await expect(page.locator('.name')).toHaveText('<b>林</b>');
  expect(phone.requests('trial.record').at(-1)).toMatchObject({ id: '7' });

  reply = [];
  await expect((await phone.open('html/trial/record')).locator('.nodata')).toHaveText('没有找到');
});

test('a report keeps its figures when it is pulled in vain, but never under another period', async ({ phone }) => {
  const page = await phone.open('html/trial/report', { user: 'manager', title: '业绩' });
  await expect(page.locator('.figures')).toBeVisible();
  await phone.network('lost');
  await phone.pull();
  await expect(phone.top.getByText('网络异常')).toBeVisible();
  await expect(page.locator('.figures')).toBeVisible();
  // Click and count share one `evaluate`, so no answer can come between them: `restart` must empty
  // the place at once, before it asks.
  const left = await page.getByText('本周').evaluate((tab: HTMLElement) => {
    tab.click();
    return core.$('.figures').length;
  });
  expect(left).toBe(0);
});
