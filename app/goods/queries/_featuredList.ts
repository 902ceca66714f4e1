import { $, datesOf, definePage, getParameter, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { Header, list, sortBar, text } from 'kit';
import { inOwnScope, salesFields, wholeDays } from './_featured';
import markup from './_featuredList.html';

/** Makes a page the list of the month's featured styles with their sales. `detail` is the page that a row opens. */
export function featuredList(detail: string) {
  /** Only this edition has the page `detail`. */
  const hasDetail = VekApi.appConfig().channel === 'tkw';
  $(document.body).html(markup);

  return definePage({
    ready() {
      VekApiUI.initLayout();
      sortBar({ heads: { 销量: '0', 销售额: '1', 吊牌价: '2' } });
      Header.showChoice({ 1: '本周', 2: '本月' }[getParameter('date_type')] ?? '今日');
      list({
        service: inOwnScope('QueryClothingMainStyleAnalysisService'),
        pageSize: 15,
        query: ({ page: pageindex, size: pagesize, sort, dates, search }) => ({
          pageindex,
          pagesize,
          order_by: sort.by,
          order_type: sort.raise,
          ...wholeDays(dates.start, dates.end),
          check_name: search,
        }),
        fields: (style) => ({ ...salesFields(style), hasDetail }),
        empty: isStoreUser() ? '暂无数据' : '店铺的账号可以查看本店主推款的销售',
        loaded: () => hasDetail && $('.list .row').attr('tap', 'showStyleDetail'),
      });
    },

    /** `enddate` counts only for days that the user chooses himself: they end today at the latest. */
    onRightBtnClick: () => Header.choosePeriod({ enddate: datesOf('1', false).date }),

    showStyleDetail(style: ServerRecord) {
      const style_id = text(style, 'style_id');
      if (!style_id) return;
      VekApiUI.openWindow('base', 'shopAnalysis', {
        title: '商品主推明细',
        content: detail,
        style_id,
        beg_date: VekApiUI._d_begdate,
        end_date: VekApiUI._d_enddate,
      });
    },
  });
}
