import { Dates, type ServerRecord } from 'core';
import { dayOf, text, today } from 'kit';

/** The last day of a coupon. Its type says how the days are counted, as a code or in words. */
const endOf = (coupon: ServerRecord): Date | null => {
  const [issued, days] = [Dates.getDate(text(coupon, 'coupon_issue_date')), Number(text(coupon, 'coupon_validity')) || 0];
  const kind = text(coupon, 'coupon_validate_type');
  if (['0', '按有效天数'].includes(kind)) return issued && Dates.addDays(issued, days);
  return Dates.getDate(text(coupon, ['1', '按截止日期'].includes(kind) ? 'deadline' : 'coupon_valid_enddate'));
};

const startOf = (coupon: ServerRecord): Date | null =>
  Dates.getDate(
    text(coupon, ['2', '按日期段'].includes(text(coupon, 'coupon_validate_type')) ? 'coupon_valid_begdate' : 'coupon_issue_date'),
  );

/** The days on which a coupon is valid, and its state. A coupon whose days aren't known never expires. */
export function describeCoupon(coupon: ServerRecord): ServerRecord {
  const [start, end] = [startOf(coupon), endOf(coupon)];
  const span = start && end ? [start, end].map((day) => Dates.format(day, 'yyyy.MM.dd')).join('-') : '';
  const isUsed = text(coupon, 'COUPON_STATE') === '1';
  const isOver = !isUsed && span !== '' && dayOf(end) < today();
  return {
    COUPON_VALIDATE: span,
    STATENAME: isUsed ? '已使用' : isOver ? '已过期' : '未使用',
  };
}
