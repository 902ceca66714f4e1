import { Dates, getTemplateHtml, VekApi, type ServerRecord } from 'core';
import { concernOf, phoneOf, read } from '../_facts';

/** How long ago the member bought something: "3天前". */
function lastPurchase(text: string): string {
  const date = VekApi.getDate(text);
  if (!date) return '从未消费';
  const days = Dates.diffDate(new Date(), date)!;
  if (days < 1) return '今天';
  if (days < 30) return `${days}天前`;
  return days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`;
}

/** What the row of a member shows besides its record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const notices = [read(member, 'birMsg') || VekApi.getVal(member, 'VIP_NOTICES', '1') || []].flat();
  const isVoid = ['0', '', 0].includes(VekApi.getVal(member, 'vip_state', '1'));
  return {
    vip_score: VekApi.getFloatValue(read(member, 'vip_score'), 0),
    vip_retail_sums: VekApi.getFloatValue(read(member, 'vip_retail_sums')),
    VIP_NOTICES: getTemplateHtml(
      '<i class="tag" title="${text}">${text}</i>',
      notices.map((text) => ({ text })),
    ),
    vip_state: isVoid ? '失效' : '有效',
    stateClass: isVoid ? 'void' : '',
    last: lastPurchase(read(member, 'vip_lastbuy_date')),
    vip_phone: phoneOf(member),
    concern: concernOf(member),
  };
}
