import { definePage, html, Lang, type ServerRecord, VekApiUI } from 'core';
import { money, number, text } from 'kit';
import { clerkOf, factsLine } from './memberRow';

/** What the row of a member shows in the edition that lists members by years, besides `describeMember`. */
export function describeOfYears(member: ServerRecord): ServerRecord {
  const age = number(member, 'vip_age');
  const coupons = html`<a class="coupons" tap="onCouponClick">${Lang.get('YOU_HUI_QUAN')} ${text(member, 'discount_coupon')}</a>`;
  return {
    vip_retail_sums: money(number(member, 'vip_retail_sums', 0)),
    more: factsLine(coupons, age > 0 && `${age}岁`, clerkOf(member)),
  };
}

definePage({
  onCouponClick(member: ServerRecord) {
    const title = `${Lang.get('YOU_HUI_QUAN')}列表`;
    VekApiUI.openWindow('base', 'vip_coupons', { title, content: 'html/vip/vip_coupons', vip_id: text(member, 'vip_id') });
  },
});
