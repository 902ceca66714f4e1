// The report of head office: which stores were inspected, region by region, and by whom. The page holds
// `<div class="analysis"></div>`, and its style sheet imports `_analysis.css`.
import { $, definePage, html, listIn, type Markup, recordOf, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, list, number, record, request, rowsOf, text } from 'kit';
import templates from './_analysis.html';
import { strong } from './_common';

$(document.body).append(templates);

/** A city, the subtotal of a region or the total of all, as the table shows it. */
export interface RegionRow extends ServerRecord {
  /** The codes that lead to the stores behind the row's figures. */
  codes: { area_code: string; department_city_code: string; dealer_id: string };
}

const codes = (place?: ServerRecord): RegionRow['codes'] => ({
  area_code: text(place, 'area_code'),
  department_city_code: text(place, 'department_city_code'),
  dealer_id: text(place, 'dealer_id'),
});

/** Some services put the list of regions and the totals into `date`, others straight into their data. */
const dated = (data: unknown) => Vek.getVal(recordOf(data), 'date', '1');
const regionsIn = (data: unknown): ServerRecord[] => rowsOf(listIn(data) ?? listIn(dated(data)));
const totalsIn = (data: unknown): ServerRecord => recordOf(dated(data)) ?? recordOf(data) ?? {};

type Figures = (place: ServerRecord, isRegion: boolean) => ServerRecord;

/** Each region with its cities and its subtotal. The region's name stands only once, beside all of its rows. */
function rowsOfRegion(region: ServerRecord, figures: Figures): RegionRow[] {
  const cities = rowsOf(Vek.getVal(region, 'subList', '1'));
  const rows = cities.map((city) => ({ codes: codes(city), city: text(city, 'department_city'), ...figures(city, false) }));
  const all = [...rows, { codes: codes(region), city: '小计', look: 'total', ...figures(region, true) }];
  const [named = region] = cities;
  const beside = {
    span: all.length,
    company: text(named, 'dealer_name'),
    region: text(named, 'area') || text(region, 'area'),
  };
  return all.map((row, at) => (at ? row : { ...row, ...beside }));
}

/** The cells beside the total stay empty. */
const totalRow = (figures: ServerRecord): RegionRow => ({
  codes: codes(),
  span: 1,
  company: '',
  region: '',
  city: '合计',
  look: 'total',
  ...figures,
});

/** A count of 0 has no stores to show. As markup it isn't taken for a number any more, so a tap does nothing. */
const count = (shown: string | number): Markup | string | number =>
  Number(shown) || Vek.isNullOrEmpty(shown) ? shown : html`<span class="none">${shown}</span>`;

const unknown = '-';

export function drawSections(): void {
  draw('.analysis', 'sections');
}

definePage({
  showPanels: (_: unknown, head: HTMLElement) =>
    void $(head).find('.slide-ico').toggleClass('dw').end().parent().toggleClass('folded'),
});

/** Marks the period that the report shows. If the period is the user's own, its tab shows `own`. */
export function markPeriod(tab: JQuery, own = '选择'): void {
  tab.addClass('active chosen').siblings().removeClass('active chosen');
  $('.own-period').text(own);
}

/** A tapped tab is marked at once. If the user closes its picker without a choice, the mark goes back to the former period. */
export const keepPeriod = (): void => void $('.periods > .chosen').addClass('active').siblings().removeClass('active');

/** Asks for the report's filter. The answer is a record, unless the user has chosen nothing. */
export const askFilter = (url: string, filters: ServerRecord): Promise<unknown> =>
  VekApiUI.ask({ url, name: 'bscFilter', eventName: 'onbscFilterChoosed', params: { filters } });

interface Inspectors {
  service: string;
  query: ServerRecord;
  /** The number of rows in a page. Without it the service answers all rows at once. */
  pageSize?: number;
}

interface Columns {
  names: [string, string, string];
  fields: [string, string, string];
}

function listInspectors(
  { service, query, pageSize }: Inspectors,
  { names, fields }: Columns,
  loaded: (rows: ServerRecord[]) => void,
) {
  const three = <T>([first, second, third]: T[]) => ({ first, second, third });
  draw('.inspector-heads', 'inspector-heads', three(names));
  list({
    service,
    at: '.inspectors',
    row: 'inspector',
    pageSize,
    query: pageSize ? ({ page: pageIndex }) => ({ ...query, pageIndex, pageSize }) : query,
    fields: (inspector) => three(fields.map((field) => text(inspector, field))),
    loaded: ({ rows, page }) => page === 1 && loaded(rows),
  });
}

const pie = (totals: ServerRecord) => ({
  series: [
    {
      type: 'pie',
      radius: ['45%', '70%'],
      label: { show: false },
      labelLine: { show: false },
      color: ['#23C0FA', '#FF5C58'],
      data: ['CHECK_DEPOT_NUMS', 'UNCHECK_DEPOT_NUMS'].map((name) => ({ value: number(totals, name, 0) })),
    },
  ],
});

interface PlannedReport {
  totals: string;
  regions: string;
  query: ServerRecord;
  inspectors: Inspectors;
}

/** How many stores were inspected by a plan, and how many weren't. */
export function showPlanned({ totals: totalsOf, regions: regionsOf, query, inspectors }: PlannedReport): void {
  let found: ServerRecord | undefined;
  let hasInspectors = false;

  /** The counts of inspectors belong to the list of inspectors, so they are shown only with that list. */
  function showHeads(): void {
    const [people, visits] = ['CHECK_USER_NUMS', 'CHECK_DEPOT_NUMBER'].map((name) =>
      found && hasInspectors ? number(found, name, 0) : unknown,
    );
    $('.coverage-head').html(html`店铺${strong(found ? number(found, 'POWER_DEPOT_NUMS', 0) : unknown)}家`);
    $('.inspectors-head').html(html`参与巡店${strong(people)}人,共巡店${strong(visits)}次`);
  }

  showHeads();
  record({
    at: '.coverage',
    row: 'planned',
    async service(params) {
      const totals = await request(totalsOf, params);
      if (!totals.success) return totals;
      const regions = await request(regionsOf, params);
      return { ...regions, data: { totals: totalsIn(totals.data), regions: regionsIn(regions.data) } };
    },
    query,
    fields({ totals }) {
      const whole = ['CHECK_DEPOT_NUMS', 'UNCHECK_DEPOT_NUMS'].map((name) => [name, number(totals, name, 0)]);
      const shares = ['CHECK_PERCENT', 'UNCHECK_PERCENT'].map((name) => [name, text(totals, name)]);
      return Object.fromEntries([...whole, ...shares]);
    },
    loaded({ totals, regions }) {
      found = totals;
      showHeads();
      const figures: Figures = (place, isRegion) => {
        const name = isRegion ? 'subtotalnums' : 'nums';
        return { seen: count(text(place, `check_depot_${name}`)), missed: count(text(place, `uncheck_depot_${name}`)) };
      };
      const rows = (regions as ServerRecord[]).flatMap((region) => rowsOfRegion(region, figures));
      const [seen, missed] = ['CHECK_DEPOT_NUMS', 'UNCHECK_DEPOT_NUMS'].map((name) => count(number(totals, name, 0)));
      draw('.regions > tbody', 'planned-row', [...rows, totalRow({ seen, missed })]);
      void VekApiUI.createEchartObj('pieSaleChart', '.ring-chart', pie(totals));
    },
  });
  const columns: Columns = {
    names: ['巡店天数', '已巡店铺', '巡店次数'],
    fields: ['CHECK_DAYS', 'CHECK_DEPOT_NUMBER', 'CHECK_DEPOT_NUMS'],
  };
  listInspectors(inspectors, columns, () => {
    hasInspectors = true;
    showHeads();
  });
}

interface FreeReport {
  regions: string;
  query: ServerRecord;
  inspectors: Inspectors;
}

const mending = ['rectify_depot', 'rectify_item', 'is_rectify_item'];

/** What inspectors found without a plan, and how much of it was mended. */
export function showFree({ regions: regionsOf, query, inspectors }: FreeReport): void {
  const showCoverage = (stores: unknown, items: unknown) =>
    $('.coverage-head').html(html`<span>需整改店铺：${strong(stores)}，</span><span>整改项：${strong(items)}</span>`);
  const showPeople = (people: unknown) => $('.inspectors-head').html(html`巡店提报人：${strong(people)}`);

  showCoverage(unknown, unknown);
  showPeople(unknown);
  record({
    at: '.coverage',
    row: 'free',
    async service(params) {
      const result = await request(regionsOf, params);
      return { ...result, data: { regions: regionsIn(result.data) } };
    },
    query,
    loaded({ regions }) {
      const places = regions as ServerRecord[];
      // If the server has sent a total, it counts. Otherwise the regions are added up.
      const sums = mending.map(
        (name) =>
          text(places[0], `total_${name}`) || Vek.getFloatValue(places.reduce((sum, one) => sum + number(one, `sub_${name}`), 0)),
      );
      const named = ([stores, items, mended]: unknown[]) => ({ stores, items, mended });
      const figures: Figures = (place, isRegion) => named(mending.map((name) => text(place, isRegion ? `sub_${name}` : name)));
      const rows = places.flatMap((region) => rowsOfRegion(region, figures));
      draw('.regions > tbody', 'free-row', rows.length ? [...rows, totalRow(named(sums))] : []);
      if (!rows.length) $('<div class="nodata">暂无数据</div>').insertAfter('.regions');
      showCoverage(sums[0], sums[1]);
    },
  });
  listInspectors(inspectors, { names: ['整改店铺', '整改项', '整改完成'], fields: mending as Columns['fields'] }, (rows) =>
    showPeople(number(rows[0], 'total_person', 0)),
  );
}
