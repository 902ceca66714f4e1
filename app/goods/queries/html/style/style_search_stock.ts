import { $, addPosSku, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, money, number, record, text } from 'kit';
import { togglePanel } from '../../../shared/goodsRow';
import type { SalesPeriod } from '../../../shared/salesPeriod';
import { addToBill } from '../../../shared/toBill';
import { orSaying, ownStore } from '../../_asking';

const { search_key = '', empty, search_type, querys, stycolver_id: scannedId } = device.page.params;
const mode = String(search_type) === '1' ? '1' : '0';
const isBySku = mode === '1';

let totals: ReturnType<typeof record>;

/** The goods that a search has found, with what the store holds of them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.mode').text(isBySku ? '按SKU搜索' : page.modeText());
    // In one edition this call also shows how far back sales count.
    if (!isBySku) void page.getQueryDateRange();
    const search = { ...querys, cherkName: search_key, department_id: ownStore() };
    list({
      service: 'com.kelo.app.service.stock.QueryDepotStocksService',
      pageSize: 10,
      empty: empty || undefined,
      query: ({ page: pageindex, size: pagesize, sort }) => ({
        ...search,
        pageindex,
        pagesize,
        order_by: Number(sort.raise),
        query_type: mode,
        // Milliseconds: the server needs long for the stock of a large store.
        timeout: 300_000,
      }),
      fields: page.fieldsOf,
      loaded({ total }) {
        $('.count').text(`共 ${total} 个结果`);
        void page.openFound();
      },
    });
    totals = record({
      service: orSaying('com.kelo.app.service.stock.QueryDepotStocksNumsService', '获取商品库存数失败'),
      query: search,
      at: '.totals',
      row: 'totals',
      empty: '暂无数据',
    });
  },

  modeText: (): string => '按款色搜索',
  getQueryDateRange: (): Promise<SalesPeriod | undefined> => Promise.resolve({}),

  fieldsOf: (goods: ServerRecord) => ({
    Is_SCANCOLOR: scannedId && text(goods, 'stycolver_id') === scannedId ? '1' : '0',
    SHOW_STYCOLVER_ID: text(goods, isBySku ? 'clothing_id' : 'stycolver_id'),
    isForSale: number(goods, 'STOCK_QUOTA_NUM') > 0 || text(goods, 'ADD_POS') === '0',
    tagPrice: money(number(goods, 'CLOTHING_JPRICE')),
  }),

  /**
   * Opens the rows of a search for certain goods, to show their sizes. Until these are drawn the list is so short that it would
   * load page after page.
   */
  async openFound() {
    const rows = $('.style-list-item').slice(0, search_key ? Infinity : Number(isBySku));
    const shut = rows.not(':has(.slide-ico.dw)').toArray();
    $('.list').addClass('opening');
    await Promise.all(shut.map((row) => page.openRow($.data(row, 'record'), row)));
    $('.list').removeClass('opening');
  },

  openRow: (goods: ServerRecord, row: HTMLElement): Promise<void> => togglePanel(goods, row, page.getQueryDateRange),

  getDepotStocksNums: () => void totals.reload(),

  addToBill(goods: ServerRecord) {
    if (isBySku) void addPosSku(text(goods, 'clothing_id'));
    else addToBill(goods);
  },
});
