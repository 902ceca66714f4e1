import { getYearsRange, type RequestResult, type ServerRecord, VekApi } from 'core';
import { request } from 'kit';

/**
 * The groups in which one edition keeps its members. `type` is the `queryType` of the edition's lists. The server's counts are
 * found by `name`.
 */
export const memberGroups = [
  { name: '全部', type: '' },
  { name: '今年消费', type: '1' },
  { name: '往年消费', type: '2' },
  { name: '未消费', type: '3' },
];

/** In that edition, all member services want to know which years to look at. */
async function ask(path: string, params: ServerRecord): Promise<RequestResult> {
  let msg = '';
  const years = await getYearsRange(null, (reason) => (msg = reason));
  if (!years) return { success: false, msg, data: '' };
  return request(`mira-service-mobile/api/mobile/${path}`, { ...params, date: years.join() });
}

export const askOfYears = (path: 'list' | 'nums', params: ServerRecord) => ask(`vip/${path}`, params);

/** Like `askOfYears`, but for members who wait for a clerk or are given to another one. */
export const askPoolOfYears = (path: string, params: ServerRecord) => ask(`vipcommon/${path}`, params);

/**
 * The sizes of the groups, as rows of `TYPENAME` and `NUM`. They count a clerk's members in the member centre (0) or in the
 * archive (1).
 */
export function countGroups(menuType: string | number, userId = VekApi.getLoginUser().USERID): Promise<RequestResult> {
  return askOfYears('nums', { depotId: VekApi.getLoginUser().DEPARTID, menuType, userId });
}

/** The groups that a side filter leaves out, as the opener of this page wants it. */
export const hiddenGroups = (): ServerRecord =>
  Object.fromEntries(Object.entries(device.page.params).filter(([name, value]) => name.startsWith('hide_') && value));
