import { getClerkID, VekApiUI, type RequestResult, type ServerRecord } from 'core';
import { number, rowsOf, text } from 'kit';

/** How the members of a list are asked for. */
export interface Asking {
  service(query: ServerRecord): Promise<RequestResult>;
  /** The parameters for the page's number and size, as the service names them. */
  paging(page: number, size: number): ServerRecord;
}

/** The member list on the screen. All of its pages use this, and so does a message to all of its members. */
export const listed = {
  /** The parameters that the list's first page was asked for with. */
  _d_quer_filter: {} as ServerRecord,
  /** The choices of the side filter. */
  _d_vip_filter: {} as Record<string, string>,
  /** How many members the list has, whether they are loaded or not. */
  total: 0,
  asking: undefined as Asking | undefined,
};

/** Without a period, the choice whether members have bought something limits nothing. */
export const hasFilter = (): boolean =>
  Object.entries(listed._d_vip_filter).some(([name, value]) => !['isNotBuy', 'active_if_buy'].includes(name) && value !== '');

export async function getVips(query: ServerRecord): Promise<RequestResult> {
  // Without a clerk's id the server would answer the members of all clerks.
  if (!getClerkID()) return { success: false, msg: '获取导购编号失败', data: '' };
  return listed.asking!.service(query);
}

/** All members of the list; undefined when they can't all be read, which is shown. */
export async function getAllVips(): Promise<ServerRecord[] | undefined> {
  const query = listed._d_quer_filter;
  const found = new Map<string, ServerRecord>();
  let [size, total] = [listed.total, listed.total];
  for (let page = 1; found.size < total; page++) {
    VekApiUI.loader.show();
    const { success, unanswered, data, msg } = await getVips({ ...query, ...listed.asking!.paging(page, size) });
    if (!success || unanswered) return void VekApiUI.showToast(msg || '查询数据失败');
    const [rows, before] = [rowsOf(data), found.size];
    for (const member of rows) found.set(text(member, 'vip_id'), member);
    total = number(data, 'total') || total;
    if (found.size === before) return void VekApiUI.showToast(`只读到 ${total} 位会员中的 ${found.size} 位，请重试`);
    // The server may give fewer rows at a time than it is asked for.
    if (page === 1) size = rows.length;
  }
  return [...found.values()];
}
