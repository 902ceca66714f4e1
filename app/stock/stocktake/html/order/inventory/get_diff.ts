import { $, Dates, definePage, VekApi, VekApiUI } from 'core';
import { list, text } from 'kit';
import { nameAlone } from '../../../../shared/stores';
import { changeDifferences } from '../../../_operations';

const { params } = device.page;
const p0670_id = text(params, 'p0670_id');
const type = Number(params.type);
const what = ['生成差异', '确认差异', '取消确认差异'][type];

/** Shows which bills are still missing in the books, before the clerk changes the differences all the same. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.hint').text(what ? `存在未入账的单据,是否${what}!` : '');
    list({
      service: 'B91C',
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, start, end }) => ({
        pageIndex,
        pageSize,
        depot_id: VekApi.getLoginUser().DEPARTID,
        P0670_ID: p0670_id,
        SYSTEM_TYPE: -2,
        DEPARTMENT_TYPE: 11,
        start,
        end,
      }),
      fields(bill) {
        const date = Dates.getDate(text(bill, 'BILL_SETDATE'));
        const partners = ['SET_DEPARTMENT_NAME', 'GET_DEPARTMENT_NAME']
          .map((name) => nameAlone(text(bill, name)))
          .filter(Boolean);
        return { date: date ? Dates.format(date, 'yyyy/MM/dd') : '', partners: partners.join(' → ') };
      },
    });
  },

  async onSure() {
    const seen = type === 0 ? {} : { type: 2, department_type: 11 };
    if (!(await changeDifferences(p0670_id, type, seen, true))) return;
    // An open editor shows the bill's new state, or closes after a confirmation: the bill can't be edited any more then.
    VekApiUI.sendEvent(type === 1 ? 'onCloseInventoryAddPage' : 'updateInventoryButtonsState');
    VekApiUI.sendEvent('onRefreshMainInventoryList');
  },

  onCancel: (): void => device.windows.close(),
});
