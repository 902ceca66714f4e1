/*
 * Lists clerks by sales and puts the user's own entry above them. The sort bar, tabs, search box
 * and dates feed the query, which goes through `askRanking` to the service. That method marks the
 * own entry with `isOwn`, and the row fields turn the mark into a state.
 */
import { definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { flag, Header, list, number, recordOf, request, rowsOf, sortBar } from 'kit';

const periods: [code: string, name: string][] = [...Object.entries(Header.presets), ['5', '本年'], ['4', '自定义']];
const colors: Record<number, string> = { 1: 'first', 2: 'second', 3: 'third' };

/** A ranking of clerks by their sales, which begins with the user's own place. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setPeriod();
    sortBar({ heads: { 销售额: 'bill_fsums', 件数: 'bill_num', 连带率: 'kdnum', 客单价: 'kdj' } });
    list({
      service: page.askRanking,
      tabs: { 本店: '0', 区域: '1', 全国: '2' },
      pageSize: 15,
      // Both times are added here, so the last day counts up to 23:59:59. The sort direction is
      // swapped for this service: a `raise` of "1" is sent as "0", and everything else as "1".
      query: ({ page: pageIndex, size: pageSize, sort, search, tab: depotType, dates }) => ({
        pageIndex,
        pageSize,
        orderColumn: sort.by,
        orderType: sort.raise === '1' ? '0' : '1',
        keyword: search.trim(),
        depotType,
        begDate: `${dates.start} 00:00:00`,
        endDate: `${dates.end} 23:59:59`,
        depotId: VekApi.getLoginUser().DEPARTID,
      }),
      fields: (clerk) => ({
        state: flag(clerk, 'isOwn') ? 'own' : '',
        place: colors[number(clerk, 'RANKID')] ?? '',
        amount: Vek.getFormatNumberString(number(clerk, 'BILL_FSUMS')),
        pieces: number(clerk, 'BILL_NUM'),
        perBill: number(clerk, 'KDNUM'),
        average: Vek.getFormatNumberString(number(clerk, 'KDJ')),
      }),
    });
  },

  /** Adds the user's own place, which comes only with the first page, at the top of the list. */
  async askRanking(params: ServerRecord) {
    const result = await request('mira-service-mobile/api/mobile/clerksale/page/query/rank', params);
    // The page index is still a number here. On later pages, or without an own entry, the result
    // passes through unchanged.
    const own = params.pageIndex === 1 && recordOf(VekApi.getVal(result.data, 'myself', '1'));
    if (!own) return result;
    return { ...result, data: { ...result.data, data: [{ ...own, isOwn: true }, ...rowsOf(result.data)] } };
  },

  onRightBtnClick: () => Header.choosePeriod({ names: periods }),
});
