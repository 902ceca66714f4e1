import { definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';

/** The mall's activities that concern the user's store. Activities that haven't been read yet have a dot. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    let total: number | '' = '';
    const notices = list({
      service: 'mira-service-bills/api/bills/mall/promotion/mall-promotion/used/page/getData',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({
        method_type: 'GET',
        depotId: VekApi.getLoginUser().DEPARTID,
        readState: -2,
        pageIndex,
        pageSize,
        searchKey: '',
        total,
        sortby: '',
      }),
      fields: (notice) => ({
        unread: text(notice, 'read_state') === '1' ? '' : '1',
        date: Vek.getFormatDateString(text(notice, 'submit_date'), 1, '1'),
      }),
      loaded: (loaded) => void (total = loaded.total),
    });
    // An activity loses its dot after it was opened.
    VekApiUI.onWindowShow(notices.refresh);
  },

  toPromotionDetail(notice: ServerRecord) {
    const p0320_id = text(notice, 'p0320_id');
    if (!p0320_id) return;
    VekApiUI.openWindow('base', 'promotion_mall_detail', {
      title: '活动详情',
      content: 'html/promotion/mall/promotion_detail',
      p0320_id,
    });
  },
});
