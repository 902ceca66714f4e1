import { getClerkID, VekApi, VekApiUI, type RequestResult, type ServerRecord } from 'core';

export const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';

/** The list that stands on the screen. All of its pages, and whoever writes to all of it, go by this. */
export const listed = {
  /** What its first page was asked with. */
  _d_quer_filter: {} as ServerRecord,
  /** Whether a side filter or a sub-category leaves out members of its category. */
  isNarrowed: false,
  /** How many members it has, scrolled to or not. */
  total: 0,
};

export async function getVips(query: ServerRecord): Promise<RequestResult> {
  // Without a clerk the server would answer with everybody's members.
  if (!getClerkID()) return { success: false, msg: '获取导购编号失败', data: '' };
  return VekApi.invoke('keloBrelService.service.vip.VipNewHomePageQueryService', query);
}

/** All members of the list; undefined when they can't be read, which is shown. */
export async function getAllVips(): Promise<ServerRecord[] | undefined> {
  VekApiUI.loader.show();
  const { success, data, msg } = await getVips({ ...listed._d_quer_filter, pagesize: listed.total });
  if (success && Array.isArray(data?.data)) return data.data;
  return void VekApiUI.showToast(msg || '查询数据失败');
}
