import type { Frame } from '@playwright/test';
import { typeIn } from '../../../tools/testing';
import type { Records } from '../../../tools/tour';

/** The login code of somebody who works in a store. */
export const clerkIn = (db: Records, store: string): string =>
  db.users.find(({ storeId, enabled, hasLeft, code }) => storeId === store && enabled && !hasLeft && code)!.code;

/** What a SKU's quantity is called on a bill: its colour and its size. */
export const labelOf = (db: Records, { colorId, sizeId }: Records['skus'][0]): string =>
  `${db.colors.find(({ id }) => id === colorId)!.name} ${db.sizes.find(({ id }) => id === sizeId)!.name}`;

/** A style that the clerk's store could send, in one of its SKUs. */
export const goodsToSend = (db: Records) => {
  const { skuId } = db.stock.find(({ storeId, free }) => storeId === '101' && free > 4)!;
  const sku = db.skus.find(({ id }) => id === skuId)!;
  return { sku, label: labelOf(db, sku) };
};

export const openTransfer = (db: Records) =>
  db.transfers.find(({ fromStoreId, state }) => fromStoreId === '101' && state === 'open')!;

export async function enter(page: Frame, label: string, value: string): Promise<void> {
  await typeIn(page.getByLabel(label), value);
}
