import { $, definePage, getParameter, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, recordOf, request, text } from 'kit';

const states = ['待使用', '已使用', '已过期'];
const selected = new Set([device.page.params.coupon_codes ?? []].flat().map(String));
const dotted = (day: string) => day.replaceAll('-', '.');

/** The position of the chosen state in `states`, which is also the state's code. */
let type = 0;
let coupons: List<ServerRecord> | undefined;
let areCountsMissing = false;

function showCounts(counts: string[]): void {
  $('.vektabname').text((at) => `${states[at]}(${counts[at] || 0})`);
}

/** A member's coupons, by their state. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({ tabs: states.map((name) => ({ name: `${name}(0)` })), borderBottom: true, onTabClick: page.onTab });
    coupons = list({
      pageSize: 10,
      query: ({ page: index, size }) => ({ index, size }),
      service: ({ index, size }) => page.getPageDatas(String(type), index, size),
      fields: page.setBillCounpons,
    });
    void page.getCounts();
  },

  onTab(tab: HTMLElement) {
    type = $(tab).index();
    coupons?.reload();
    if (areCountsMissing) void page.getCounts();
  },

  getPageDatas: (query_type: string, pageindex: number, pagesize: number): Promise<RequestResult> =>
    request('keloBrelService.service.vip.PageQueryVipCouponListService', {
      vip_id: getParameter('vip_id'),
      query_type,
      pageindex,
      pagesize,
    }),

  askCounts: () => request('keloBrelService.service.vip.QueryVipCouponNumsService', { vip_id: getParameter('vip_id') }),

  /** The server has swapped the two names: `usedNum` counts the unused coupons. */
  countsOf: (data: unknown) => ['usedNum', 'unUsedNum', 'overNum'].map((name) => text(recordOf(data), name)),

  async getCounts() {
    const { success, data, msg } = await page.askCounts();
    areCountsMissing = !success;
    showCounts(success ? page.countsOf(data) : states.map(() => '-'));
    if (!success) void VekApiUI.showToast(msg || '获取数值失败');
  },

  /** A rate of 0.85 is shown as 8.5. If the discount isn't a number, it is in words and needs no unit. */
  worthOf(coupon: ServerRecord): { COUPON_VALUE: string; unit: string } {
    const value = text(coupon, 'COUPON_VALUE');
    // A gift has no amount, and a large 0 would make it look worthless.
    if (text(coupon, 'COUPON_SORT') === '礼品券') return { COUPON_VALUE: Number(value) ? value : '', unit: '' };
    if (text(coupon, 'COUPON_SORT') !== '折扣券') return { COUPON_VALUE: value, unit: '元' };
    if (!Vek.isNumber(value)) return { COUPON_VALUE: value, unit: '' };
    return { COUPON_VALUE: String(Vek.numOperate(value, 10, '*')), unit: '折' };
  },

  setBillCounpons(coupon: ServerRecord): ServerRecord {
    const end = text(coupon, 'END_DATE');
    return {
      ...page.worthOf(coupon),
      COUPON_VALIDATE: dotted(text(coupon, 'BEG_DATE') + (end && ` ~ ${end}`)),
      over: type ? 'over' : '',
      state: states[type],
      checked: selected.has(text(coupon, 'coupon_code')) ? 'checked' : '',
    };
  },

  toggleCoupon(coupon: ServerRecord, mark: HTMLElement) {
    selected[mark.classList.toggle('checked') ? 'add' : 'delete'](text(coupon, 'coupon_code'));
  },
});
