import type { Frame } from '@playwright/test';
import type { StockRequest } from '../../../backoffice/stock/requests/tables/requests';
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
export async function choose(phone: TestPhone, page: Frame, row: string, option: string): Promise<void> {
  const menu = await phone.opened('html/UI/modal_menu_middle', () => page.getByText(row, { exact: true }).click());
  await menu.getByText(option).click();
  await page.locator('output', { hasText: option }).waitFor();
}

/** Types into a field and leaves it. */
export async function enter(page: Frame, selector: string, text: string): Promise<void> {
  const field = page.locator(selector).first();
  await field.fill(text);
  await field.press('Enter');
}
