/*
 * Ranks goods by their sales in a period, with a tab for the store and for two wider areas. The
 * period lives on VekApiUI, and keepPeriod writes it there together with the dates on the page, so
 * the two stay equal. Whatever changes the period calls keepPeriod first and refresh after it.
 * Until the tabs are drawn there is no list, and refresh does nothing.
 */
import { $, datesOf, definePage, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { covered, list, type List, money, number, request } from 'kit';
import { takeSearchText } from '../../../shared/searchBox';
import { togglePanel } from '../../../shared/goodsRow';
import { getSalesYears, lastYears } from '../../../shared/salesPeriod';
import { ownStore, type Params } from '../../_asking';
import { type Areas, drawAreaTabs, placeOf } from '../../_ranking';

/**
 * The type of the chip with which the user picks the days himself.
 */
const ownPeriod = '4';
let ranking: List<ServerRecord> | undefined;

/** Keeps and shows the period. A day that is missing is today. */
function keepPeriod(type: string, { start, end }: { start?: string; end?: string }): void {
  // An empty string counts as missing too, so keepPeriod('1', {}) makes today both the first and
  // the last day.
  const today = datesOf('1', false).date!;
  Object.assign(VekApiUI, { _d_chooseDateType: type, _d_begdate: start || today, _d_enddate: end || today });
  $('.begin').text(start || today);
  $('.end').text(end || today);
}

/** The goods in the order of their sales. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    keepPeriod('1', {});
    await drawAreaTabs(
      (areas) => [
        ['本店', '1'],
        [areas.city, '2'],
        [page.widestArea(areas), '3'],
      ],
      page.refresh,
    );
    ranking = list({
      service: page.askRanking,
      pageSize: 15,
      // The search text goes out in capitals: "ab12" is asked for as "AB12".
      query: ({ page: pageindex, size: pagesize, sort, tab, dates, search }) => ({
        pageindex,
        pagesize,
        depot_id: ownStore(),
        order: Number(sort.raise),
        type: Number(tab),
        date1: dates.start,
        date2: dates.end,
        search_key: search.toUpperCase(),
      }),
      fields: (goods, index) => ({
        ...placeOf(goods, index),
        sold: number(goods, 'BILL_NUMS'),
        rate: number(goods, 'AVG_RATE'),
        average: money(number(goods, 'AVG_SUMS')),
      }),
    });
  },

  // The area of the third tab, which an edition can replace.
  widestArea: ({ nation }: Areas): string => nation,
  // The list gets this function itself in ready, so a replacement has to be in place before then.
  askRanking: (params: Params) => request('com.kelo.app.service.depotsale.QuerySaleService', params),

  refresh: () => ranking?.reload(),

  doSearch() {
    takeSearchText();
    page.refresh();
  },

  /** A period that the user chooses himself begins with the former days, so nothing is loaded until he picks a day. */
  onQueryTypeClick(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    const type = chip.getAttribute('type')!;
    $('.date-types-txt').toggleClass('dn', type !== ownPeriod);
    if (type === ownPeriod) return keepPeriod(type, { start: VekApiUI._d_begdate, end: VekApiUI._d_enddate });
    keepPeriod(type, datesOf(type, true));
    page.refresh();
  },

  async doChooseDate(_: unknown, field: HTMLElement) {
    const years = await covered(getSalesYears());
    // Only undefined ends the choice here. With 0 years the dialog still opens, but without a
    // first and last day to offer.
    if (years === undefined) return;
    const offered = years > 0 ? lastYears(years) : undefined;
    // Both days are chosen in one dialog; range_end_selected is "1" if the end was tapped.
    const chosen = await VekApiUI.showDateChoose({
      range: '1',
      range_start: VekApiUI._d_begdate,
      range_end: VekApiUI._d_enddate,
      range_end_selected: field.matches('.end') ? '1' : '0',
      begdate: offered?.begDate,
      enddate: offered?.endDate,
    });
    if (!chosen) return;
    keepPeriod(ownPeriod, chosen);
    page.refresh();
  },

  openRow: (goods: ServerRecord, row: HTMLElement) => togglePanel(goods, row),
});
