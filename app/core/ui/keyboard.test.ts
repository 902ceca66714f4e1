/*
 * Drives the keyboard handling with real keys and taps: the focus within pop-ups and back to their
 * rows, a page covered by a panel, and a field on a shrunken screen. Each test opens its own page.
 */
import { expect, test } from '../../../tools/testing';

test('the keyboard stays in a pop-up, and comes back to the row that opened it', async ({ phone }) => {
  const page = await phone.open('html/trial/dialogs', { title: '对话框' });
  const { keyboard } = phone.top;
  await page.locator('.answer').click();
  // Elements with `tap` get their `tabindex` only when Tab is pressed; without this key the rows
  // couldn't take the focus.
  await keyboard.press('Tab');
  // In the second case Shift+Tab goes from the dialog itself to its last stop, Tab wraps round to
  // the first, and Enter presses that one.
  const cases = [
    ['整窗确认', 'transparent_pop', ['Tab', 'Tab', 'Tab', 'Shift+Tab', 'Enter'], 'confirmPop: true'],
    ['日期范围', 'datechoose_pop', ['Shift+Tab', 'Tab', 'Enter'], 'showDateChoose: 没有回答'],
  ] as const;
  for (const [title, address, keys, answer] of cases) {
    const row = page.locator('.row', { hasText: title });
    await row.press('Enter');
    await expect((await phone.page(`html/UI/${address}`)).getByRole('dialog')).toBeFocused();
    for (const key of keys) await keyboard.press(key);
    await expect(page.locator('.answer')).toHaveText(answer);
    await expect(row).toBeFocused();
  }
});

test('the page behind a panel neither scrolls nor hears its taps', async ({ phone }) => {
  const page = await phone.open('html/trial/dialogs');
  await page.getByText('页内确认').click();
  // A click that bubbled up to the body would change the title, which must still be "test" at the
  // end.
  await page.evaluate(() => document.body.addEventListener('click', () => (document.title = 'heard')));
  await phone.top.mouse.move(20, 700);
  await phone.top.mouse.wheel(0, 300);
  await page.getByRole('button', { name: '确定' }).click();
  await expect(page.locator('.answer')).toHaveText('confirm: true');
  expect(await page.evaluate(() => [scrollY, document.title])).toEqual([0, 'test']);
});

test("a field that the screen's keyboard pushes behind the footer comes out again", async ({ phone }) => {
  const page = await phone.open('html/user/edit_pass', { title: '修改密码' });
  const field = page.getByLabel('确认密码');
  const { y, height } = (await field.boundingBox())!;
  // The screen now ends at the field's lower edge, so the footer at the bottom covers it until the
  // focus moves it.
  await phone.top.setViewportSize({ width: 375, height: Math.ceil(y + height) });
  await expect.poll(() => page.evaluate(() => innerHeight < document.body.scrollHeight)).toBe(true);
  await field.focus();
  const footer = (await page.locator('.foot-bar').boundingBox())!;
  expect((await field.boundingBox())!.y + height).toBeLessThanOrEqual(footer.y);
});
