import { VekApiUI } from 'core';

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
