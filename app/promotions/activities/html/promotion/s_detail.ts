import { definePage, VekApiUI } from 'core';
import { promotionGoods, startText } from '../../_goods';

/** The goods that take part in an activity of the mall. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    promotionGoods({ empty: '无配置商品' }).doSearch(startText());
  },
});
