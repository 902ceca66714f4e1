import { VekApi } from 'core';

export const path = 'mira-service-bills/api/bills/vip/expand/coupon/app';

export const { USERID: userId, USERNAME: userName, DEPARTID: depotId } = VekApi.getLoginUser();

/** The two days of a period such as "2025-03-01~2025-03-31". */
export function endsOf(period: unknown) {
  const [startTime = '', endTime = ''] = String(period ?? '').split('~');
  return { startTime, endTime };
}
