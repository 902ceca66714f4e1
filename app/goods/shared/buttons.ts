/*
 * Turns a tap on a button of a goods row into its action. The button's `type` attribute picks the
 * case, and ids from the row's record go as parameters to the window that opens. Following and the
 * detail page are left to `goodsRow`.
 */
import { type ServerRecord, VekApiUI } from 'core';
import { idsOf, openDetail, toggleFollowing } from './goodsRow';

type Operation = (goods: ServerRecord, cell: HTMLElement) => unknown;

interface Differences {
  share?: Operation;
  /** Title of the window with purchases, sales and stock. */
  stockTitle?: string;
}

/**
 * `title` and `content` come after the spread, so they win over keys of the same name in `params`.
 */
const open = (name: string, title: string, content: string, params: object) =>
  VekApiUI.openWindow('base', name, { ...params, title, content });

/** Makes a page's `onStyleOpClick`, which the buttons of its goods rows call: `onStyleOpClick: styleOperations()`. */
export function styleOperations({ share, stockTitle = '进销存' }: Differences = {}): Operation {
  return (goods, cell) => {
    const ids = idsOf(goods);
    const { stycolver_id, style_id } = ids;
    // A missing `type` becomes '', which matches no case; like an unknown type, it opens nothing
    // and returns undefined.
    switch (cell.getAttribute('type') ?? '') {
      case 'follow':
        return toggleFollowing(goods, cell);
      case 'share':
        return share ? share(goods, cell) : open('share_shop', '分享商品', 'html/user/share_shop', { stycolver_id, isShare: 1 });
      case 'storage':
        return open('vip_collection', '为TA收藏', 'html/style/vip_collection', { style_id, stycolver_id });
      case 'sku_count':
        return open('countSKUNum', '盘点', 'html/style/count_num', ids);
      case 'sku_add':
        return open('stockManageWin', stockTitle, 'html/style/style_stock_manage', ids);
      case 'view_detail':
        return openDetail(goods);
    }
  };
}
