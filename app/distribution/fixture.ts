import type { Frame } from '@playwright/test';
import { expect, tapAgain } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const edition = 'kqf';

/** Answers the question that an act leads to. */
export async function confirm(phone: TestPhone, act: () => Promise<unknown>, question: string | RegExp, button = '确定') {
  const dialog = await phone.opened('html/UI/transparent_pop', act);
  await expect(dialog.getByRole('dialog')).toContainText(question);
  await dialog.getByRole('button', { name: button }).click();
  await expect.poll(() => dialog.isDetached()).toBe(true);
}

/** The button in the header of the window in front. */
export const tapHeader = async (phone: TestPhone): Promise<void> => tapAgain((await phone.page('base')).locator('.rig-btn'));

export const rowsOf = (page: Frame) => page.locator('.list .row');
