/*
 * Draws a sub-order's consignee and phones them. Both functions read CLIENT_MOBILE, so the number
 * on the screen is the one that is called.
 */
import { html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** The facts of a sub-order's consignee. The page offers `callConsignee`. */
export const consigneeOf = (order: ServerRecord): Markup => html`
  <div class="fact"><span>收货人</span><b>${text(order, 'CLIENT_NAME')}</b></div>
  <div class="fact" tap="callConsignee"><span>联系电话</span><b>${text(order, 'CLIENT_MOBILE')}</b></div>
  <div class="fact"><span>收货地址</span><b>${text(order, 'CLIENT_ADDRESS')}</b></div>`;

export const callConsignee = (order: ServerRecord): void => void VekApiUI.openPhone(text(order, 'CLIENT_MOBILE'));
