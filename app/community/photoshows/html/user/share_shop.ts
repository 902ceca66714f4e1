import { $, definePage, isStoreUser, VekApi, VekApiUI } from 'core';
import { Header, number, text } from 'kit';
import { openPosting, photoShowFeed } from '../../_feed';

const { params } = device.page;
const stycolver_id = text(params, 'stycolver_id');

/** Photo shows with goods to share with customers. If the page was opened from a style colour, only photo shows of that one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (isStoreUser()) Header.setButton({ rightBtnIcon: 'icon-f311' });
    $('.hint').toggleClass('dn', number(params, 'isShare') !== 1);
    const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
    photoShowFeed({
      isGoods: true,
      service: 'keloBrelService.service.photoshow.QueryPhotoShowWithProService',
      tabs: { 本店: 1, 官方: 2, 我的: 3 },
      query: ({ page: pageindex, size: pagesize, tab: type }) => ({
        pageindex,
        pagesize,
        type,
        user_id,
        depot_id,
        stycolver_id,
      }),
    });
  },

  onRightBtnClick: () => openPosting({ enterType: 'share_shop', stycolver_id }),
});
