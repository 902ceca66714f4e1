import { $, definePage, html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';

interface StoreCardOptions {
  /** Whether the card has a button that calls the store. */
  canCall?: boolean;
  /** More lines, and markup beside the name. */
  more?: Markup;
  side?: Markup;
}

definePage({ doPhoneCall: (_: unknown, button: HTMLElement) => void device.phone.call($(button).attr('phone')!) });

/**
 * A store with its picture, contact and address, as the head of a page about the store. The page must load the picture with
 * `loadImageUrl`, unless the card is drawn as part of a template.
 */
export function storeCard(store: ServerRecord, { canCall, more, side }: StoreCardOptions = {}): Markup {
  const [picture, name, contact, phone, address, boundUser] = [
    'department_ico',
    'department_name',
    'department_contact',
    'department_mobile',
    'department_add',
    'bindUser_name',
  ].map((field) => text(store, field));
  return html`<div class="row top">
    <div class="row-pic"><img isload="0" loadsrc="${picture}" img_type="depot" alt=""></div>
    <div class="row-main">
      <div class="ub"><div class="row-title wrap ub-f1">${name}</div>${side}</div>
      <div class="row-line">联系人: ${contact} ${phone}</div>
      <div class="row-line wrap">地址: ${address}</div>
      ${boundUser && html`<div class="row-line">绑定用户: ${boundUser}</div>`}
      ${more}
    </div>
    ${canCall && phone && html`<button type="button" class="row-btn icon-phone" tap="doPhoneCall" phone="${phone}" aria-label="拨打电话"></button>`}
  </div>`;
}
