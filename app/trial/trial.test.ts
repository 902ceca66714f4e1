/*
 * Opens the hello page plainly and in an edition, and checks what the user sees.
 */
import { expect, test } from '../../tools/testing';

test('a page opens for the user who is signed in, and answers a tap', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await expect(page.locator('#name')).toHaveText('林静怡');
  await page.getByText('你好').click();
  // The toast is sought in `phone.top`, not inside the page that was tapped.
  await expect(phone.top.getByText('hello')).toBeVisible();
});

test("an edition's add-on sees what its page has set in a module", async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { edition: 'tkw' });
  // The 7 comes from the base page's `ready`, so this also proves the order of the two.
  await expect(page.locator('#header')).toHaveText('Hello 7');
});
