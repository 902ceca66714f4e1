/*
 * Turns a member's record into the texts and the style class that her row shows, with the last
 * purchase told as a rough age.
 */
import { Dates, html, type ServerRecord, VekApi } from 'core';
import { money, number, text } from 'kit';
import { concernOf, phoneOf } from '../_facts';
import { noticesOf } from '../shared/notices';

/** How long ago the member bought something: "3天前". */
function lastPurchase(day: string): string {
  const date = VekApi.getDate(day);
  if (!date) return '从未消费';
  const days = Dates.diffDate(new Date(), date)!;
  // Also covers a date in the future, whose difference is negative.
  if (days < 1) return '今天';
  if (days < 30) return `${days}天前`;
  // Months count 30 days and years 365, rounded down: 59 days give "1个月前", 364 give "12个月前" and
  // 365 give "1年前".
  return days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`;
}

/** What the row of a member shows besides its record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const isVoid = ['0', '', 0].includes(VekApi.getVal(member, 'vip_state', '1'));
  return {
    vip_score: number(member, 'vip_score', 0),
    vip_retail_sums: money(number(member, 'vip_retail_sums')),
    VIP_NOTICES: html`${noticesOf(member)}`,
    vip_state: isVoid ? '失效' : '有效',
    stateClass: isVoid ? 'void' : '',
    last: lastPurchase(text(member, 'vip_lastbuy_date')),
    vip_phone: phoneOf(member),
    concern: concernOf(member),
  };
}
