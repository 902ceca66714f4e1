/*
 * Redirects the coupon page to other services and reads their answers into the forms that the page
 * expects, then adds a method that folds a remark open or shut.
 */
import { $, basePage, changePage, definePage, getParameter } from 'core';
import { request, rowsOf, text } from 'kit';
import type { page } from './vip_coupons';

const base = basePage<typeof page>();
const path = 'mira-service-mobile/api/mobile/vip/sub/coupon';

changePage<typeof page>({
  getPageDatas: (type, pageIndex, pageSize) =>
    request(`${path}/list`, { vipId: getParameter('vip_id'), type, pageIndex, pageSize }),
  askCounts: () => request(`${path}/num`, { vipId: getParameter('vip_id') }),

  // The order of the codes must match the order of the state tabs.
  countsOf: (data) =>
    ['0', '1', '2'].map((type) =>
      text(
        rowsOf(data).find((row) => text(row, 'TYPE') === type),
        'NUMS',
      ),
    ),

  // The unit moves into the value: 50 with 元 becomes ￥50.
  worthOf(coupon) {
    const { COUPON_VALUE: value, unit } = base.worthOf(coupon);
    return { COUPON_VALUE: unit === '元' ? `￥${value}` : value + unit, unit: '' };
  },
});

definePage({
  toggleRemark(_: unknown, toggle: HTMLElement) {
    $(toggle).children('i').toggleClass('icon-down icon-up');
    $(toggle).next().toggleClass('dn');
  },
});
