/*
 * Opens the list of bills sent to the user's store, with one tab for those to receive and one for
 * the history. `showBills` does the paging, dates and scanning; this code supplies the services,
 * their parameters, the row fields and the page that a tap opens.
 */
import { VekApi, VekApiUI } from 'core';
import { money, text } from 'kit';
import { showBills } from './_list';

const open = (name: string, title: string, content: string, params: object) =>
  VekApiUI.openWindow('base', name, { title, content: `html/order/${content}`, ...params });

/** What others send to the user's store. */
export const showReceived = () =>
  showBills({
    tabs: [
      {
        name: '收货',
        code: 'B402',
        open: (p0670_id) => open('receive_detail', '收货单据详情', 'receive/receive_detail', { p0670_id }),
      },
      {
        name: '收货历史',
        code: 'B467',
        more: { SYSTEM_TYPE: '-2', BILL_DIFF: '-2', BILL_TYPE2: '-2' },
        // `tmpl` is the key of an entry in `kinds`, so the two must be renamed together.
        open: (p0670_id) =>
          open('receive_history_detail', '收货单据明细', 'common/detail', { p0670_id, tmpl: 'receive_history_detail' }),
      },
    ],
    placeholder: '单号或发货店铺',
    // The dates need names of their own: `showBills` sets `start` and `end` last, as the range of
    // rows.
    query: ({ search, style, start, end }) => ({
      depot_id: VekApi.getLoginUser().DEPARTID,
      SEARCHSTR: search,
      STYLE: style,
      SET_BEGDATE: start,
      SET_ENDDATE: end,
      __configid: '',
      pick_code: '',
      branch_id: 0,
    }),
    fields: (bill) => ({
      store: text(bill, 'SET_DEPARTMENT_NAME'),
      about: `发货备注：${text(bill, 'BILL_SELLREMARK') || '无'}`,
      remarks: `收货备注：${text(bill, 'BILL_GET_REMARK') || '无'}`,
      BILL_SSUM: money(text(bill, 'BILL_SSUM')),
      // "已发货" means that the sender is done, but the receiver, who reads this, isn't.
      ...(text(bill, 'STATE_NAME') === '已发货' && { look: 'waiting' }),
    }),
  });
