import { html, type ServerRecord } from 'core';
import { figure, money, number } from 'kit';
import { noticesOf } from '../members/shared/notices';

/** What the row of a member needs besides its record. */
export function describeMember(member: ServerRecord): ServerRecord {
  const notices = noticesOf(member);
  return {
    score: figure(number(member, 'vip_score', 0)),
    sums: money(number(member, 'vip_retail_sums')),
    hasNotices: notices.length,
    notices: html`${notices}`,
  };
}
