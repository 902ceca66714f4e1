import type { Frame } from '@playwright/test';
import type { Bill } from '../../../backoffice/cashier/tables/selling';
import { now } from '../../../backoffice/server/days';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const thisYear = new Date().getFullYear();

/** A member of the clerk's store who is in the 365 care. */
export const regular = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ id }) => id === db.yearCareRecords.find(({ storeId }) => storeId === '101')!.memberId)!;

/** A member of the same store who has never bought anything. */
export const newcomer = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ storeId, f, walletBalance }) => storeId === '101' && !f && !walletBalance)!;

/** Sells the member one style in two colours, for 300 each. */
export function sell({ backoffice: { db } }: TestPhone, memberId: string) {
  const otherThan = (sku: (typeof db.skus)[number]) =>
    db.skus.find(({ styleId, colorId }) => styleId === sku.styleId && colorId !== sku.colorId);
  const first = db.skus.find(otherThan)!;
  const skus = [first, otherThan(first)!];
  const lines = skus.map(({ id }) => ({ id: db.newId(), skuId: id, quantity: 1, tagPrice: 400, price: 300, isReturn: false }));
  const model = db.bills.find(({ storeId, state }) => storeId === '101' && state === 'settled')!;
  const bill: Bill = { ...model, id: db.newId(), code: 'HZ01TODAY', soldAt: now(), memberId, lines };
  db.bills.push(bill);
  return { bill, skus };
}

/** A chart lists its points in its name. */
export const expectChart = (page: Frame, place: string, points: string | RegExp) =>
  expect(page.locator(`${place} .chart`)).toHaveAttribute('aria-label', points);

/** The parameters of the window that was opened last, as soon as that is the one called `name`. */
export async function opened(phone: TestPhone, name: string | RegExp): Promise<Record<string, any>> {
  await expect.poll(async () => (await phone.windows()).at(-1)).toMatch(name);
  const window = (await phone.windows()).at(-1);
  let params: Record<string, any> | undefined;
  await expect(async () => {
    const shell = await phone.page('base');
    params = await shell.evaluate((wanted) => (device.page.window === wanted ? device.page.params : undefined), window);
    expect(params).toBeDefined();
  }).toPass();
  return params!;
}
