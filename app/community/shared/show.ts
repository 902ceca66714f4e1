// What the server tells of a photo show, wherever one is shown.
import { rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { text } from 'kit';

export const isOfficial = (show: ServerRecord): boolean => ['0', '官方'].includes(text(show, 'publishType'));

/** Where the server doesn't say it, the goods that came with the post tell. */
export function hasLinkedGoods(show: ServerRecord): boolean {
  const linked = text(show, 'isReleClo');
  return linked ? ['是', '关联商品'].includes(linked) : rowsOf(Vek.getVal(show, 'productList', '1')).length > 0;
}

/** Whose posts the community shows, by the codes of the store filter; 2 stands for all stores. */
export const everybody = { checkName: '', cityCodeArray: [] as string[], depotIdArray: [] as string[], filter_type: 2 };
/** The tab with the user's own posts. */
export const mine = '2';

export const communityService = 'com.kelo.app.service.comment.QueryVQ_PhotoShowKAVService';
export const communityQuery = (asked: { page: number; size: number; tab: string }, filter = everybody) => ({
  pageindex: asked.page,
  pagesize: asked.size,
  type: asked.tab,
  ...filter,
  cityCodeArray: JSON.stringify(filter.cityCodeArray),
  depotIdArray: JSON.stringify(filter.depotIdArray),
  depot_state: '0',
  user_id: VekApi.getLoginUser().USERID,
});
