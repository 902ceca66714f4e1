/*
 * Lists the coupons of one kind and sends a chosen one to the member whose id and card number were
 * handed to the window. The chosen tab sets `type`, which both the query and the drawing of a row
 * read, so a change of tab reloads the list. After a successful sending the success page opens,
 * and the `BackData` event that it sends on closing refreshes this list.
 */
import { $, definePage, getParameter, html, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, type List, money, save, text } from 'kit';
import { checkCoupons } from '../../_memberCoupons';
import { dayIn, validityOf } from '../../_validity';

/** The kinds of coupons with their codes; there is no 3. */
const kinds = { 现金券: 0, 抵值券: 1, 折扣券: 2, 礼品券: 4 };
/**
 * The code of the kind now shown, sent as `coupon_sort`. The start value 0 belongs to the first
 * tab.
 */
let type = 0;
let coupons: List<ServerRecord> | undefined;

/**
 * Takes the kind from `type` and not from the coupon, so it fits only rows that were queried for
 * the current tab.
 */
function worthOf(coupon: ServerRecord): string {
  const value = text(coupon, 'coupon_value');
  // A gift has no amount: the card shows a picture instead.
  if (type === kinds.礼品券) return '';
  // The server's rate 0.85 is written as "8.5折".
  return type === kinds.折扣券 ? `${Vek.numOperate(value, 10, '*')}折` : money(value);
}

/**
 * A validity that is neither in days nor a deadline falls through to the range, including one that
 * `validityOf` can't tell.
 */
const validityFields = (coupon: ServerRecord): ServerRecord => {
  const day = (name: string) => dayIn(coupon, name);
  switch (validityOf(coupon)) {
    case 'days':
      return { kind: '有效天数', validity: `${text(coupon, 'coupon_validity')}天` };
    case 'deadline':
      return { kind: '截止日期', validity: day('coupon_deadline') };
    default:
      // The line may only break between the two days.
      return {
        kind: '日期段',
        validity: html`<time>${day('coupon_valid_begdate')}</time>~<time>${day('coupon_valid_enddate')}</time>`,
      };
  }
};

/** The coupons that the store can send to a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({
      tabs: Object.entries(kinds).map(([name, index]) => ({ name, attr: { index } })),
      borderBottom: true,
      onTabClick: page.onTab,
    });
    coupons = list({
      service: 'miraBillsVipService.vip.coupon.QueryCouponInfoService',
      pageSize: 7,
      query: ({ page: pageindex, size: pagesize, search }) => ({
        v1: {
          depot_id: VekApi.getLoginUser().DEPARTID,
          query_type: 0,
          query_value: getParameter('vip_id'),
          coupon_sort: type,
          strsearch: search.trim(),
          pageindex,
          pagesize,
        },
      }),
      fields: (coupon) => ({ worth: worthOf(coupon), ...validityFields(coupon) }),
    });
    VekApiUI.addEventCallback('BackData', coupons.refresh);
  },

  onTab(tab: HTMLElement) {
    type = Number(tab.getAttribute('index'));
    // The tabs are made before the list. A change of tab before the list exists would only set
    // `type`, which the first query then reads.
    coupons?.reload();
  },

  async onBtn(coupon: ServerRecord) {
    const vipcard_id = getParameter('vip_card');
    // The list is queried by `vip_id`, but a coupon is issued to a card. Without a card number the
    // clerk isn't even asked to confirm.
    if (!vipcard_id) return void VekApiUI.showToast('无卡编号');
    const sent = await save({
      service: 'Vek.Mira.API.dll/Vek.Mira.API/Mira_Input_IssueCouponToVip',
      params: {
        vipcard_id,
        depot_id: VekApi.getLoginUser().DEPARTID,
        coupon_id: text(coupon, 'coupon_id'),
        fs_sums: 0,
        coupon_use_range: 0,
        coupon_code: text(coupon, 'coupon_code'),
      },
      confirm: '是否确定发券?',
      failed: '发券失败',
      unsure: checkCoupons(getParameter('vip_id'), '优惠券可能已经发出'),
    });
    if (sent) VekApiUI.openWindow('base', 'coupon_success', { title: '操作成功', content: 'html/coupon/coupon_success' });
  },
});
