/*
 * Tells the tour how to open two of the contact pages.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/vip/sms/query': { title: '会员短信查询', user: 'office', edition: 'wum', taps: ['查询'] },
  'html/vip/send_sms': { title: '发短信' },
};
