/*
 * Draws the brands' shares twice from one reply, as a ring and as a table. A request runs from
 * query through askShares, which splits the rows, to loaded, which draws both. The order kept in
 * raise goes into each request, so a change of the order or of the tab restarts the load.
 */
import { $, Brel, definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, number, record, ring, rowsOf, sliceColors, text, worded } from 'kit';
import { chosenDays } from '../../../sales/_scope';

interface Slice {
  color: string;
  name: string;
  value: number;
  percent: number;
}

/** "1" when the largest share comes first. */
let raise = '1';
let shares: ReturnType<typeof record>;

/** The share of each brand in the store's sales. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Brel.on('CommonTabClick', () => void shares.restart());
    shares = record({
      service: page.askShares,
      query() {
        const { beg_date: begDate, end_date: endDate } = chosenDays();
        return { begDate, endDate, orderType: raise, departmentId: VekApi.getLoginUser().DEPARTID };
      },
      fields: ({ brands, total }) => ({ raise, total: brands.length ? `${number(total, 'SSUM')}万元` : '' }),
      loaded: ({ brands, total }) => {
        page.drawRing(brands);
        page.drawTable(brands.length ? [...brands, total] : []);
      },
    });
  },

  /** Splits the reply: its last row holds the totals. */
  async askShares(params: ServerRecord) {
    const result = await worded('mira-service-mobile/api/mobile/brandsale/query/brand/sale', '获取图形数据失败')(params);
    // Three rows give two brands and the total; a lone row gives a total and no brands, which is
    // drawn as no data.
    const rows = rowsOf(result.data);
    return { ...result, data: { brands: rows.slice(0, -1), total: rows.at(-1) } };
  },

  turnOrder() {
    // Flipped before the restart, because query reads raise as it builds the request.
    raise = raise === '1' ? '0' : '1';
    void shares.restart();
  },

  drawRing(brands: ServerRecord[]) {
    if (!brands.length) return void $('.ring-chart').replaceWith('<div class="nodata">暂无数据</div>');
    const slices = brands.map((brand) => ({ name: text(brand, 'BRAND_NAME'), value: number(brand, 'SSUM') }));
    void VekApiUI.createEchartObj('brandSale', '.chart', {
      tooltip: {
        trigger: 'item',
        confine: true,
        formatter: ({ color, name, value, percent }: Slice) =>
          String(html`<span style="color: ${color}">●</span>${name} : ${value}万元（${percent}%）`),
      },
      ...ring(slices),
    });
  },

  drawTable(rows: ServerRecord[]) {
    if (!rows.length) return void $('.brands').html('<div class="nodata">暂无数据</div>');
    draw('.brands', 'brand', rows, (row, at) => ({
      sum: `${number(row, 'SSUM')}万元`,
      share: `${number(row, 'RATE')}%`,
      place: at === rows.length - 1 ? 'total' : '',
    }));
    // A mark takes the color at its own row's place: of three rows the first two are colored, and
    // the last, the total, gets none. A row beyond the end of the palette gets none too.
    $('.brands .mark').css('background', (at) => (at < rows.length - 1 && sliceColors[at]) || 'none');
  },
});
