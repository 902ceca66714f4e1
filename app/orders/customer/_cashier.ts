import { type ServerRecord, VekApiUI } from 'core';
import { save } from 'kit';

export const checkout = 'miraBillsCheckoutService';

/** A return or an exchange stands in the store's open bill, and is settled there like a sale. */
export function openCashier(more: { closeWin?: string } = {}): void {
  VekApiUI.openWindow('base', 'shop_cart', {
    title: '收银',
    content: 'html/shop/shop_cart_frame',
    footer_name: 'shop_cart_footer',
    ...more,
  });
}

/** Puts the lines of a return or exchange into the open bill. True when the server has said that they are there. */
export async function putIntoBill(v1: ServerRecord, failed: string | ((reason: string) => string)): Promise<boolean> {
  const service = `${checkout}.CheckOutInsertReturn`;
  // Lines that have arrived without an answer would stand twice in the bill if they were sent again.
  const question = { msg: '没有收到答复，商品可能已加入收银台。请先核对，以免重复退换。', sureText: '去核对' };
  return Boolean(await save({ service, params: { v1 }, failed, unsure: { question, open: openCashier } }));
}
