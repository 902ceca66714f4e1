import { Lang, type ServerRecord, Vek } from 'core';
import { text } from 'kit';
import { isPresale } from '../_mode';

export const couponTerm = (): string => Lang.get('YOU_HUI_QUAN') ?? '优惠券';

/** What a coupon is good for: "8.5折", "￥50", "礼品". A presale shows the bare number. */
export function worthOf(coupon: ServerRecord): string {
  const value = text(coupon, 'COUPON_VALUE');
  const kind = text(coupon, 'COUPON_SORT', 'coupon_sort_name');
  if (kind.startsWith('礼品')) return '礼品';
  if (!Vek.isNumber(value)) return value;
  if (kind === '折扣券') return Vek.getFloatValue(Number(value) * 10, 6) + (isPresale ? '' : '折');
  return isPresale ? value : `￥${Vek.getFloatValue(value)}`;
}
