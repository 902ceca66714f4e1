/*
 * Lists a member's coupons under two tabs, unused and used, in pages of 15. The tab writes its
 * choice into coupon_used and reloads the list, whose query reads that variable when it is called.
 * Each record passes through describe, which relies on periodOf for the dates shown and for
 * telling whether the coupon has expired.
 */
import { $, Dates, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, number, text } from 'kit';
import { vip_id } from '../../../_member';

const kinds: Record<string, string> = { 0: '现金券', 1: '抵值券', 2: '折扣券', 3: '礼品券' };
const dotted = (date: Date) => Dates.format(date, 'yyyy.MM.dd');

let coupon_used = '0';
let coupons: List<ServerRecord> | undefined;

/**
 * The validity type may arrive as a code or as its Chinese name. An unknown type gives an empty
 * pair, so the coupon shows no period.
 */
function periodOf(coupon: ServerRecord): [first?: Date | null, last?: Date | null] {
  const date = (name: string) => Dates.getDate(text(coupon, name));
  switch (text(coupon, 'coupon_validate_type')) {
    case '0':
    case '按有效天数': {
      // Issued on 1 March with 30 days, a coupon ends on 31 March. If the number of days is not
      // numeric, the end is null and no period is shown.
      const [issued, days] = [date('coupon_issue_date'), text(coupon, 'coupon_validity')];
      return [issued, issued && Vek.isNumber(days) ? Dates.addDays(issued, Number(days)) : null];
    }
    case '1':
    case '按截止日期':
      return [date('coupon_valid_begdate'), date('deadline')];
    case '2':
    case '按日期段':
      return [date('coupon_valid_begdate'), date('coupon_valid_enddate')];
    default:
      return [];
  }
}

function describe(coupon: ServerRecord): ServerRecord {
  const [first, last] = periodOf(coupon);
  const isUsed = text(coupon, 'COUPON_STATE', 'COUPON_USED') === '1';
  // Worked out before the result is built, because COUPON_VALUE below compares it with the name
  // for gifts.
  const SORTNAME = text(coupon, 'SORTNAME') || (kinds[text(coupon, 'coupontype_sort')] ?? '');
  // A missing difference counts as 0, which means not expired.
  const isExpired = (Dates.diffDate(new Date(), last) ?? 0) > 0;
  // Used wins over expired: a used coupon past its last day still reads 已使用.
  return {
    STATENAME: isUsed ? '已使用' : isExpired ? '已过期' : '未使用',
    over: isUsed || isExpired ? 'over' : '',
    COUPON_VALIDATE: first && last ? `${dotted(first)}至${dotted(last)}` : '',
    COUPON_REMARK: text(coupon, 'COUPON_REMARK', 'COUPONTYPE_REMARK'),
    // A gift has no amount, and a large 0 would make it look worthless.
    COUPON_VALUE: number(coupon, 'COUPON_VALUE') || (SORTNAME === kinds[3] ? '' : 0),
    SORTNAME,
  };
}

/** A member's unused and used coupons. Expired coupons are listed among the unused ones. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({ tabs: [{ name: '未使用' }, { name: '已使用' }], onTabClick: page.onTab });
    coupons = list({
      service: 'MiraBrelService.Vip.QueryVipDiscountCouponService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, vip_id, coupon_used }),
      fields: describe,
    });
  },

  onTab(tab: HTMLElement) {
    // The position of the tab is the value sent to the service, 0 for unused and 1 for used, so
    // the order of the tabs in ready must not change.
    coupon_used = String($(tab).index());
    // The tab bar is created before the list, so a call made that early just sets the value.
    coupons?.reload();
  },
});
