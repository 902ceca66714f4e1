/*
 * Opens the list of transfers that the user's store sends, and the page for a new one. `showBills`
 * runs the list; the services, parameters and row fields come from here.
 */
import { VekApi, VekApiUI } from 'core';
import { figure, number, text } from 'kit';
import { showBills } from './_list';

const open = (name: string, title: string, content: string, params: object = {}) =>
  VekApiUI.openWindow('base', name, { title, content: `html/order/${content}`, ...params });

/**
 * Opens the same page as a row of the first tab, but without a `p0670_id`, as there is no bill
 * yet.
 */
export const openNewTransfer = (title: string): void => void open('allocation_add', title, 'allocation/add');

/** What the user's store sends to others. */
export const showSent = () =>
  showBills({
    tabs: [
      {
        name: '调拨发货',
        code: 'B83D',
        open: (p0670_id) => open('allocation_add_detail', '调拨发货单据明细', 'allocation/add', { p0670_id }),
      },
      {
        name: '调拨历史',
        code: 'B6FE',
        more: { bill_type: '-2', bill_type2: '-2' },
        open: (p0670_id) => open('allocation_detail', '调拨发货单据明细', 'common/detail', { p0670_id, tmpl: 'allocation_send' }),
      },
    ],
    placeholder: '单号',
    // Both tabs send these; the history adds its own `more` on top.
    query: ({ search, style, start, end }) => ({
      depot_id: VekApi.getLoginUser().DEPARTID,
      get_depot_id: '-2',
      BILL_ID: search,
      STYLE: style,
      begdate: start,
      enddate: end,
    }),
    // An empty sum stays empty instead of becoming a lone "元", while the text "0" still counts as
    // a sum.
    fields: (bill) => ({
      store: text(bill, 'GET_DEPARTMENT_NAME') || '未选收货店铺',
      about: text(bill, 'BILL_STYLE_SORT'),
      remarks: text(bill, 'BILL_REMARK'),
      BILL_SSUM: text(bill, 'BILL_SSUM') && `${figure(number(bill, 'BILL_SSUM'))}元`,
    }),
  });
