// The fields of a photo show's record, for all pages that show one.
import { rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { text } from 'kit';

export const isOfficial = (show: ServerRecord): boolean => ['0', '官方'].includes(text(show, 'publishType'));

/** Whether the photo show links to goods. If the server doesn't send a mark for this, the record's goods decide. */
export function hasLinkedGoods(show: ServerRecord): boolean {
  const linked = text(show, 'isReleClo');
  return linked ? ['是', '关联商品'].includes(linked) : rowsOf(Vek.getVal(show, 'productList', '1')).length > 0;
}

/** The filter for the posts of all stores: `filter_type` 2 stands for all. */
export const everybody = { checkName: '', cityCodeArray: [] as string[], depotIdArray: [] as string[], filter_type: 2 };
/** The code of the tab with the user's own posts. */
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
