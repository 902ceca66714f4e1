import { Dates, getFormatNumberString, VekApi, type RequestResult, type ServerRecord } from 'core';

/** A field of the server's record, as text. */
export const read = (record: ServerRecord, name: string): string => String(VekApi.getVal(record, name, '1') ?? '');

/** The rows of an answer: some services have them in `obj`. */
export const rowsOf = ({ data, obj }: RequestResult): ServerRecord[] => [data, obj, data?.obj].find(Array.isArray) ?? [];

// Lists spell these in two ways.
export const phoneOf = (member: ServerRecord): string => read(member, 'vip_phone') || read(member, 'vip_mobile');
/** "0" when the user follows the member. */
export const concernOf = (member: ServerRecord): string => read(member, 'ISCONCERN') || read(member, 'concern');

/** How long ago the member bought something: "3天前". */
export function ago(text: string): string {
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
  const isOff = ['0', '', 0].includes(VekApi.getVal(member, 'vip_state', '1'));
  return {
    spent: getFormatNumberString(VekApi.getFloatValue(read(member, 'vip_retail_sums'))),
    last: ago(read(member, 'vip_lastbuy_date')),
    level: isOff ? '' : read(member, 'viptype_name'),
    notice: isOff ? '失效' : notices.join('、'),
    vip_phone: phoneOf(member),
    concern: concernOf(member),
  };
}
