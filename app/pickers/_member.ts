import { getNumberString, getTemplateHtml, Vek, type ServerRecord } from 'core';

/** What the row of a member needs besides its record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const read = (field: string) => Vek.getVal(member, field, '1');
  const notices = [read('birMsg') || read('VIP_NOTICES') || []].flat();
  return {
    score: Vek.getFloatValue(read('vip_score'), 0),
    sums: getNumberString(read('vip_retail_sums')),
    hasNotices: notices.length,
    notices: getTemplateHtml(
      '<i class="tag">${text}</i>',
      notices.map((text) => ({ text })),
    ),
  };
}
