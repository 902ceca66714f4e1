import { $, datesOf, definePage, getParameter, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, sortBar, text } from 'kit';
import { inOwnScope, isStoreUser, noStore, salesFields, wholeDays } from './_featured';
import markup from './_featuredList.html';
import { setHeadRightText } from './_header';

const periods = ['今日', '本周', '本月', '自定义'].map((name, at) => ({ name, type: String(at + 1), value: String(at + 1) }));

/** Makes a page the list of the month's featured styles with their sales. `detail` is the page that a row opens. */
export function featuredList(detail: string) {
  /** No other edition has that page. */
  const hasDetail = VekApi.appConfig().channel === 'tkw';
  let styles: List<ServerRecord>;
  $(document.body).html(markup);

  return definePage({
    ready() {
      VekApiUI.initLayout();
      sortBar({ heads: { 销量: '0', 销售额: '1', 吊牌价: '2' } });
      setHeadRightText({ 1: '本周', 2: '本月' }[getParameter('date_type')] ?? '今日');
      styles = list({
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
        empty: isStoreUser() ? '暂无数据' : noStore,
        loaded: () => hasDetail && $('.list .row').attr('tap', 'showStyleDetail'),
      });
    },

    /** Only a period of one's own ends today at the latest. */
    async onRightBtnClick() {
      const before = JSON.stringify([VekApiUI._d_chooseDateType, VekApiUI._d_begdate, VekApiUI._d_enddate]);
      const enddate = datesOf('1', false).date;
      const period = await VekApiUI.chooseDateType({ items: periods, position: 'topRight', range: '1', enddate });
      if (!period) return;
      setHeadRightText(period.name);
      // The list follows another period by itself.
      if (before === JSON.stringify([period.value, period.start, period.end])) styles.reload();
    },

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
