/*
 * Lists coupon groups with their figures and opens the analysis of the one that is tapped. The
 * chosen period goes along, so both pages count the same days.
 */
import { $, Brel, definePage, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { chosenPeriod, showCouponUse, title } from '../../_coupons';

/** How the coupons of each group were used. */
export const page = definePage({
  ready() {
    showCouponUse({
      service: 'MiraBrelService.coupon.QueryCouponListService',
      head: '券类型',
      // Only tab "1" is limited to the first groups. They are read through the page for each
      // query, so an edition's replacement takes effect.
      query: ({ tab }) => ({
        ...Brel.getDepotV2Query(isStoreUser() ? { depot_ids: VekApi.getLoginUser().DEPARTID } : {}),
        ...(tab === '1' && { coupontype_ids: page.getPageParams().coupontype_id }),
      }),
      title: (row) => text(row, 'coupontype_name'),
      note: (row) => `${$('.scopes .active').text()} ${text(row, 'coupontype_id')}`,
    });
  },

  /** The groups that an edition shows first. If there are none, the server chooses. */
  getPageParams: () => ({ coupontype_id: '' }),

  toCouponTypeAnnalysis(row: ServerRecord) {
    const coupontype_id = text(row, 'coupontype_id');
    if (!coupontype_id) return;
    // The id is part of the window's name, so two groups get different names.
    VekApiUI.openWindow('base', `coupon_type_analysis_${coupontype_id}`, {
      title,
      content: 'html/analysis/coupon_type',
      coupontype_id,
      ...chosenPeriod(),
    });
  },
});
