import type { Frame } from '@playwright/test';
import { type Ask, findService } from '../../../backoffice/server/service';
import { typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const procedures = 'Vek.Mobile.API.dll/Vek.Mobile.API/';

/** The back office's own answer, for a test that replaces it only at times. */
export const usual = (service: string, ask: Ask) => findService(service)!.handler(ask);

/** A style in three colours, of which the clerk's store has the one called `carried`. */
export function demoGoods({ backoffice: { db } }: TestPhone) {
  const style = db.styles[4];
  const colors = db.styleColors
    .filter(({ styleId }) => styleId === style.id)
    .map((color) => ({ ...color, name: db.colors.find(({ id }) => id === color.colorId)!.name }));
  const stock = db.stock.find(({ storeId, skuId, free }) => storeId === '101' && skuId.startsWith(style.id) && free > 1)!;
  const sku = db.skus.find(({ id }) => id === stock.skuId)!;
  const carried = colors.find(({ id }) => id === sku.styleColorId)!;
  const other = colors.find((color) => color !== carried)!;
  return { style, carried, other, sku, stock, sizeName: db.sizes.find(({ id }) => id === sku.sizeId)!.name };
}

export async function search(page: Frame, text: string): Promise<void> {
  await typeIn(page.locator('.input-con .ipt'), text);
}

/** Waits until all requests of the page are answered. */
export const answered = (page: Frame) => page.waitForFunction(() => (window as any).core.VekApi.isDoneAllTask());
