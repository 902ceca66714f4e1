// The row of a member, for `list({ row: 'member', fields: describeMember })`, with memberRow.css. A tap runs the page's
// `openMember`. A list switches on what else its rows have, each with a field:
//
//     isChoosable   a tick, for the selection
//     canCall       a button that runs `call`
//     hasOptions    a button that runs `toggleOptions`
//     onlyOpens     an arrow in place of buttons
//     more          a last line, as `factsLine` makes it
//     buttons       markup for buttons of the list's own
import { $, Dates, html, type Markup, type ServerRecord, VekApi } from 'core';
import { figure, money, number, text } from 'kit';
import { concernOf, phoneOf } from '../_facts';
import markup from './memberRow.html';
import { noticesOf } from './notices';

$(document.body).append(markup);

/** How long ago the member last bought something. The row goes on with "消费", as in "3天前消费". */
function lastPurchase(day: string): string {
  const date = VekApi.getDate(day);
  if (!date) return '从未';
  const days = Dates.diffDate(new Date(), date)!;
  if (days < 1) return '今天';
  if (days < 30) return `${days}天前`;
  return days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`;
}

/** Facts side by side. Facts that are empty or false are left out. */
export const factsLine = (...facts: (string | Markup | false)[]): Markup =>
  html`${facts.filter(Boolean).map((fact) => html`<span>${fact}</span>`)}`;

/** The clerk who looks after the member, as a fact for `factsLine`. */
export function clerkOf(member: ServerRecord): string {
  const name = text(member, 'vip_extend', 'extend_clerk');
  return name && `导购 ${name}`;
}

/** What the row of a member shows besides the fields of her record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const isVoid = ['0', '', 0, '失效'].includes(VekApi.getVal(member, 'vip_state', '1'));
  return {
    viptype_name: text(member, 'viptype_name', 'vip_type_name', 'card_type'),
    vip_score: figure(number(member, 'vip_score', 0)),
    vip_retail_sums: money(number(member, 'vip_retail_sums')),
    VIP_NOTICES: html`${noticesOf(member)}`,
    vip_state: isVoid ? '失效' : '有效',
    stateClass: isVoid ? 'text-danger' : '',
    last: lastPurchase(text(member, 'vip_lastbuy_date')),
    vip_phone: phoneOf(member),
    concern: concernOf(member),
  };
}
