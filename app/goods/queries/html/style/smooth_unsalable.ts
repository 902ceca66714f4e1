import { $, definePage, mayManage, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { FilterParts, list, type List, money, text } from 'kit';
import { togglePanel } from '../../../shared/goodsRow';
import type { SalesPeriod } from '../../../shared/salesPeriod';
import { ownStore } from '../../_asking';
import { askFilter } from '../../_filters';
import { drawAreaTabs, placeOf } from '../../_ranking';

let sellers: List<ServerRecord> | undefined;
/** The filters as they are sent, with the names of what was chosen. */
let filters: ServerRecord;
/** The period to begin with. The filters have no name for it yet. */
const firstPeriod = '近14天';

/** The filters of this moment. A period with a name always ends today, also when the page was left open over night. */
function currentFilters(): ServerRecord {
  const days = Number(/^近(\d+)天$/.exec(filters.date_text ?? firstPeriod)?.[1]);
  const [date_beg, date_end] = days ? FilterParts.lastDays(days - 1).split(',') : [filters.date_beg, filters.date_end];
  return { ...filters, date_beg, date_end };
}

/** The goods that sell fast, and those that sell normally. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    filters = { hideDateCustom: Number(!page.offersOwnPeriod()), discount_beg: '0.8', discount_end: '1' };
    void mayManage().then((isManager = false) => $('.list').attr('showop', Number(isManager)));
    await drawAreaTabs(
      ({ city, region, nation }) => [
        ['本店', '0'],
        [city, '1'],
        [region, '3'],
        [nation, '2'],
      ],
      page.refresh,
    );
    sellers = list({
      service: 'com.kelo.app.service.market.QueryGoodMarketService',
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize, tab }) => ({
        pageindex,
        pagesize,
        depot_id: ownStore(),
        depot_type: tab,
        sale_type: $('.vek-op.checked').attr('val'),
        ...currentFilters(),
      }),
      fields: (goods, index) => ({ ...placeOf(goods, index), amount: money(text(goods, 'bill_fsums')) }),
    });
  },

  offersOwnPeriod: (): boolean => true,
  getQueryDateRange: (_row: HTMLElement): Promise<SalesPeriod | undefined> => Promise.resolve({}),

  refresh: () => sellers?.reload(),

  onFilterItem(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    page.refresh();
  },

  async toChooseFilter() {
    const chosen = await askFilter('html/style/smooth_filter', 'smoothSearchFilter', { filters: currentFilters() });
    if (!chosen) return;
    filters = chosen;
    const { discount_beg, discount_end, date_beg, date_end, date_text } = chosen;
    const period = date_text === '自定义时间段' ? `${date_beg} ~ ${date_end}` : date_text;
    $('.filter-line').text(`${discount_beg}-${discount_end}折，${period}`);
    page.refresh();
  },

  openRow: (goods: ServerRecord, row: HTMLElement): Promise<void> => togglePanel(goods, row, () => page.getQueryDateRange(row)),
});
