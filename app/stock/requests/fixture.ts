import type { Frame } from '@playwright/test';
import type { StockRequest } from '../../../backoffice/stock/requests/tables/requests';
import { choose, typeIn } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';
import type { Records } from '../../../tools/tour';

/** The newest request of a kind of the clerk's store. */
export const requestOf = (db: Records, kind: StockRequest['kind'], state: StockRequest['state'] = 'open'): StockRequest =>
  db.stockRequests.find((one) => one.kind === kind && one.state === state && one.storeId === '101')!;

/** A shipping bill for an approved return, with all that was approved. */
export function shippingOf(db: Records): StockRequest {
  const approved = requestOf(db, 'return', 'submitted');
  const lines = approved.lines.map((line) => ({ ...line }));
  const bill: StockRequest = { ...approved, id: db.newId(), kind: 'shipping', state: 'open', returnId: approved.id, lines };
  db.stockRequests.push(bill);
  return bill;
}

/** Taps a row of a head, chooses, and waits until the row shows it. */
export async function fillRow(phone: TestPhone, page: Frame, row: string, option: string): Promise<void> {
  await page.getByText(row, { exact: true }).click();
  await choose(phone, option);
  await page.locator('output', { hasText: option }).waitFor();
}

/** Types into a field and leaves it. */
export async function enter(page: Frame, selector: string, text: string): Promise<void> {
  const field = page.locator(selector).first();
  await typeIn(field, text);
}

/** A line template, and a line for it: the first of a request, in its colour. */
export function colorLineOf(db: Records, kind: 'replenishment' | 'return') {
  const { id, lines } = requestOf(db, kind);
  const [{ skuId, sellCode, quantity }] = lines as [StockRequest['lines'][0]];
  const sku = db.skus.find((one) => one.id === skuId)!;
  const line = {
    STYLE_ID: sku.styleId,
    STYLE_NAME: db.styles.find((style) => style.id === sku.styleId)!.name,
    STYLEVER_ID: sku.versionId,
    STYCOLVER_IMG: db.styleColors.find((color) => color.id === sku.styleColorId)!.picture,
    SELL_CODE: sellCode,
    COLOR_NAME: `[${sku.colorId}]${db.colors.find((color) => color.id === sku.colorId)!.name}`,
    BILLSUB_NUMS: quantity,
    SIZES: [{ SIZE_ID: sku.sizeId, SIZE_NAME: db.sizes.find((size) => size.id === sku.sizeId)!.name, NUM: quantity }],
  };
  return { p0670_id: id, file: `html/order/${kind}/tmpl1`, line };
}

/** Runs in a request's page, and draws the line there in place of its own. */
export async function drawColorLine({ file, line }: ReturnType<typeof colorLineOf>): Promise<void> {
  const template = (await core.VekApiUI.getTemplates({ file, tmpl: 'tmpl' }))!;
  const rows = core.createRows(template.tmpl!, [line], (one) => template.callback!(one));
  core.$('.list').empty().append(rows);
  core.loadImageUrl(rows);
}
