import { byRole, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type List, list, request, text } from 'kit';

/** Grey for what was refused, green for what was agreed to, orange for all that is still open. */
const looks: Record<string, string> = { 不同意: '', 已同意: 'success' };

let bills: List<ServerRecord>;

/** What the store asks head office for, such as promotions. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    bills = list({
      tabs: { 待处理: '0', 已处理: '1' },
      pageSize: 10,
      service: (params) =>
        byRole((isManager) => {
          const roleType = isManager ? 0 : 1;
          return request('com.kelo.app.service.billdata.PageQueryCuXiaoBillService', { roleType, ...params });
        }),
      query({ tab: bill_state, page: pageindex, size: pagesize }) {
        const { DEPARTID: depot_id, USERID: user_id } = VekApi.getLoginUser();
        return { depot_id, user_id, bill_state, pageindex, pagesize };
      },
      fields: (bill) => ({ look: looks[text(bill, 'BILL_STATE')] ?? 'waiting' }),
    });
  },

  /** Called by a bill's own page when the bill has changed. */
  getPageDatas: () => bills.refresh(),

  toDetail(bill: ServerRecord) {
    const params = { title: '申请单详情', content: 'html/application/detail', BILL_ID: text(bill, 'BILL_ID') };
    VekApiUI.openWindow('base', 'application_detail', params);
  },
});
