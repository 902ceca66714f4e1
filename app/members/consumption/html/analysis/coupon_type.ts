import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { chosenPeriod, showCouponUse, title } from '../../_coupons';

const { params } = device.page;
const given = (name: string) => text(params, name);

/**
 * What the page lists: the companies, the stores of a company, or the members of a store. `next` is the parameter that hands a
 * row's id on to the next list.
 */
const level = given('depot_ids')
  ? { select_type: '3', head: '会员名称', next: undefined }
  : given('dealer_ids')
    ? { select_type: '2', head: '店铺名称', next: 'depot_ids' }
    : { select_type: '1', head: '零售公司', next: 'dealer_ids' };

/** The use of a group's coupons: by company, then by store, then by member. */
export const page = definePage({
  ready() {
    $('.parent-name').text(given('parent_name')).toggleClass('dn', !given('parent_name'));
    showCouponUse({
      service: 'MiraBrelService.coupon.QueryCouponUseAnalysisService',
      head: level.head,
      query: () => ({
        coupontype_id: given('coupontype_id'),
        dealer_ids: given('dealer_ids'),
        depot_ids: given('depot_ids'),
        vip_id: given('vip_id'),
        select_type: level.select_type,
      }),
      title: (row) => text(row, 'name'),
      note: (row) => `${text(row, 'coupontype_id')} ${text(row, 'coupontype_name')}`,
      loaded: ({ list }) => !level.next && $(list).children('[tap]').removeAttr('tap role tabindex'),
    });
  },

  toCouponTypeAnnalysis(row: ServerRecord) {
    const id = text(row, 'id');
    if (!id || !level.next) return;
    VekApiUI.openWindow('base', `${device.page.window}_${Date.now()}`, {
      title,
      content: 'html/analysis/coupon_type',
      coupontype_id: given('coupontype_id'),
      parent_name: text(row, 'name'),
      ...chosenPeriod(),
      [level.next]: id,
    });
  },
});
