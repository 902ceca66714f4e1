import { getYearsRange, type RequestResult, type ServerRecord, VekApi } from 'core';
import { request } from 'kit';

/** The groups in which one edition keeps its members. `type` is the `queryType` of its lists; counts come by `name`. */
export const memberGroups = [
  { name: '全部', type: '' },
  { name: '今年消费', type: '1' },
  { name: '往年消费', type: '2' },
  { name: '未消费', type: '3' },
];

/** Asks one of that edition's member services, which all want to be told the years that they are to look at. */
export async function askOfYears(path: 'list' | 'nums', params: ServerRecord): Promise<RequestResult> {
  const years = await getYearsRange();
  if (!years) return { success: false, msg: '', data: '' };
  return request(`mira-service-mobile/api/mobile/vip/${path}`, { ...params, date: years.join() });
}

/** Rows of `TYPENAME` and `NUM`: for the member centre (0) or the archive (1). */
export function countGroups(menuType: string | number): Promise<RequestResult> {
  const { DEPARTID: depotId, USERID: userId } = VekApi.getLoginUser();
  return askOfYears('nums', { depotId, menuType, userId });
}
