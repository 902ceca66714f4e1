import type { Frame } from '@playwright/test';
import type { TestPhone } from '../../../tools/testing/phone';
import type { Records } from '../../../tools/tour';

export const agree = async (phone: TestPhone, tap: () => Promise<unknown>, button = '确定'): Promise<void> => {
  const question = await phone.opened('html/UI/transparent_pop', tap);
  await question.getByRole('button', { name: button }).click();
};

/** The login code of somebody who works in a store. */
export const clerkIn = (db: Records, store: string): string =>
  db.users.find(({ storeId, enabled, hasLeft, code }) => storeId === store && enabled && !hasLeft && code)!.code;

/** A style that the clerk's store could send, in one of its SKUs. */
export const goodsToSend = (db: Records) => {
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  const sku = db.skus.find(({ id }) => id === skuId)!;
  const label = `${db.colors.find(({ id }) => id === sku.colorId)!.name} ${db.sizes.find(({ id }) => id === sku.sizeId)!.name}`;
  return { sku, label };
};

export const openTransfer = (db: Records) =>
  db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'open')!;

export async function enter(page: Frame, label: string, value: string): Promise<void> {
  await page.getByLabel(label).fill(value);
  await page.getByLabel(label).press('Enter');
}
