import type { Frame } from '@playwright/test';
import { typeIn } from '../../../tools/testing';
import type { Records } from '../../../tools/tour';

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
  await typeIn(page.getByLabel(label), value);
}
