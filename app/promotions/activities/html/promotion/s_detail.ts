import { definePage, VekApiUI } from 'core';
import { promotionGoods, startText } from '../../_goods';

/** The goods that an activity of the mall covers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    promotionGoods({ empty: '无配置商品' }).doSearch(startText());
  },
});
