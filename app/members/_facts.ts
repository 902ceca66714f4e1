import { Dates, getFormatNumberString, getTemplateHtml, VekApi, type ServerRecord } from 'core';

/** A field of the server's record, as text. */
export const read = (record: ServerRecord, name: string): string => String(VekApi.getVal(record, name, '1') ?? '');

/** "3天前" */
function ago(text: string): string {
  const date = VekApi.getDate(text);
  const days = date ? Math.max(0, Dates.diffDate(new Date(), date)!) : -1;
  if (days < 0) return '从未消费';
  if (days < 1) return '今天';
  if (days < 30) return `${days}天前`;
  return days < 365 ? `${Math.floor(days / 30)}个月前` : `${Math.floor(days / 365)}年前`;
}

/** What the row of a member shows besides its record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const notices = [read(member, 'birMsg') || VekApi.getVal(member, 'VIP_NOTICES', '1') || []].flat();
  const state = VekApi.getVal(member, 'vip_state', '1');
  return {
    spent: getFormatNumberString(VekApi.getFloatValue(read(member, 'vip_retail_sums'))),
    last: ago(read(member, 'vip_lastbuy_date')),
    isOff: ['0', '', 0].includes(state),
    notices: getTemplateHtml('<i class="tag">${text}</i>', notices.map((text) => ({ text }))),
  };
}
