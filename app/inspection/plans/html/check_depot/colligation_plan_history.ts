/*
 * Lists the reports of one store by one plan, and lets a tap open or delete one. The page
 * parameters fix the store and the plan, so between reloads only the search text differs. The list
 * exists from ready on, and what it loads also goes through showStore, which fills the head of the
 * page. Pulling the list and the backRefresh event both lead to refresh, which drops the search
 * first.
 */
import { $, Brel, definePage, Vek, VekApiUI } from 'core';
import { list, type List, type Loaded, onPull, recordOf, save, text } from 'kit';
import { askToDelete, type InspectionHistoryRecord, openReport } from '../../../shared/records';
import { historyFields } from '../../_history';

const { department_id, plan_id } = device.page.params;
let records: List<InspectionHistoryRecord>;

/** The reports of one store by one plan. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    records = list({
      service: Brel.checkDepot.getHistory,
      at: '.records',
      pageSize: 10,
      // Here, as in colligation_history, -2 leaves a field unfiltered, and an if_all of 1 is what
      // that page sends for its 计划巡店 tab.
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        state_value: '-2',
        department_id,
        ch_item_id: -2,
        plan_id,
        if_all: 1,
        search,
      }),
      fields: historyFields,
      loaded: page.showStore,
    });
    onPull(page.refresh);
    VekApiUI.addEventCallback('backRefresh', page.refresh);
  },

  /** The store comes with the first page of the list. */
  showStore({ result }: Loaded<InspectionHistoryRecord>) {
    const store = recordOf(Vek.getVal(result.data, 'department', '1'));
    // An answer without a department leaves the head as it stands.
    if (!store) return;
    $('.store').removeClass('dn').find('.name').text(text(store, 'DEPARTMENT_NAME'));
    $('.contact').text(`联系人：${text(store, 'DEPARTMENT_CONTACT') || '无'}`);
    $('.phone').text(`联系电话：${text(store, 'DEPARTMENT_MOBILE') || '无'}`);
  },

  refresh() {
    // Setting a value from code fires no input event, so it is triggered by hand for whatever
    // listens to the box.
    $('.ipt').val('').trigger('input');
    records.reload();
  },

  doSearch() {
    const box = $('.ipt');
    // The box itself is rewritten: " ab1 " becomes "AB1" before the list loads again.
    box.val(String(box.val()).trim().toUpperCase());
    records.reload();
  },

  openRecord(record: InspectionHistoryRecord) {
    const id = text(record, 'REPORT_ID');
    if (id) openReport(id);
  },

  async deleteRecord(record: InspectionHistoryRecord) {
    const deleted = await save({
      service: 'mira-service-mobile/api/mobile/checkdepot/delete/report',
      params: { report_id: text(record, 'REPORT_ID') },
      confirm: askToDelete(record, '确定要删除吗？'),
      failed(reason) {
        void VekApiUI.alertPop(reason || '删除失败');
        return '';
      },
      repeatable: true,
    });
    // The list is read anew. If the row were only hidden, the next page would be shifted by one.
    if (deleted) records.refresh();
  },
});
