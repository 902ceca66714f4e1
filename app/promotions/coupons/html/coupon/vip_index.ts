/*
 * Opens the sending page for the member whom the clerk picks in the shared finder, and hands over
 * her id and card number. When `BackData` arrives, the search runs again, unless the search box is
 * empty or holds only blanks.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { memberFinder, searchMembers } from '../../../_memberFinder';

/** Finds the member to whom the clerk sends a coupon. */
export const page = definePage({
  ready() {
    memberFinder({ open: page.toSendCoupon });
    VekApiUI.addEventCallback('BackData', () => page.refresh());
  },

  refresh() {
    if (String(document.querySelector<HTMLInputElement>('#vipCardNo')!.value).trim()) searchMembers();
  },

  toSendCoupon: (member: ServerRecord) =>
    VekApiUI.openWindow('base', 'send_coupons', {
      title: '发优惠券',
      content: 'html/coupon/send_coupons',
      vip_id: text(member, 'vip_id'),
      vip_card: text(member, 'card_id'),
    }),
});
