import type { Frame, Locator } from '@playwright/test';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

/** A SKU of which the clerk's store has plenty, with the ids by which pages know its style colour. */
export function stocked({ backoffice: { db } }: TestPhone) {
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  const sku = db.skus.find(({ id }) => id === skuId)!;
  const ids = { stycolver_id: sku.styleColorId, style_id: sku.styleId, stylever_id: sku.versionId, color_id: sku.colorId };
  return { sku, ids };
}

/** Waits until the service's latest request holds these values. */
export const expectSent = (phone: TestPhone, service: string, values: Record<string, unknown>) =>
  expect.poll(() => phone.requests(service).at(-1)).toMatchObject(values);

export const chip = (page: Frame, group: string, name: string) =>
  page.getByRole('listbox', { name: group, exact: true }).getByRole('option', { name, exact: true });

/** The button at the right of the page's header. */
export async function headerButton(phone: TestPhone, page: Frame): Promise<Locator> {
  const window = await page.evaluate(() => device.page.window);
  const shells = phone.top.frames().filter((frame) => frame.url().includes('/base.html'));
  const windows = await Promise.all(shells.map((shell) => shell.evaluate(() => device.page.window).catch(() => '')));
  return shells[windows.lastIndexOf(window)].locator('.rig-text');
}

export async function chooseInHeader(phone: TestPhone, page: Frame, name: string, menu = 'choose_menu_pop'): Promise<void> {
  const button = await headerButton(phone, page);
  const choices = await phone.opened(`html/UI/${menu}`, () => button.click());
  await choices.getByText(name, { exact: true }).click();
}
