/*
 * Lists the prizes under two tabs and opens the details of one with the two ids that the order
 * form needs later. The tab's value is sent as if_all: "-1" for 全部 and "1" for 我可兑换.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';
import { openOrders } from '../../_prizes';

const user_id = VekApi.getLoginUser().USERID;

/** The prizes that staff can get for their gold. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const prizes = list({
      service: 'MiraBrelService.redeem.QueryRedeemGoodsListService',
      tabs: { 全部: '-1', 我可兑换: '1' },
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, tab: if_all }) => ({ pageIndex, pageSize, user_id, clerk_id: user_id, if_all }),
    });
    // An order leaves less gold, so the prizes within reach may be different ones.
    VekApiUI.addEventCallback('onRefreshMyGradesConversion', prizes.refresh);
  },

  todetails(prize: ServerRecord) {
    VekApiUI.openWindow('base', 'conversion_shop_details', {
      title: '商品详情',
      content: 'html/clerk/conversion_shop_details',
      style_id: text(prize, 'reward_style_id'),
      id: text(prize, 'id'),
    });
  },

  /** The header's button "兑换记录". */
  onRightBtnClick: openOrders,
});
