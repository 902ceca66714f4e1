/*
 * Shows a store's member figures, their breakdown and, for store users, two tables of clerks.
 * `doSearch` starts all the requests, and `scope` holds the store and period that they share.
 * Choosing another store writes `scope.store` and searches again. A tapped row carries the same
 * store and period on to the details page.
 */
import { $, definePage, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { figure, number, oneAtATime, record, request, rowsOf, text, worded } from 'kit';
import { noteMembers, showBreakdown } from '../../_breakdown';
import { growthTable } from '../../_growthTable';
import { levelTable } from '../../_levelTable';
import { asked, isOfOffice, ownDepartment, period, scope } from '../../_scope';

let stores: ServerRecord[] | undefined;
const numbers = ['total', 'total_valid', 'total_invalid', 'scale', 'new_num'];

/** The figures of a store's members in a period. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.store').toggleClass('dn', !isOfOffice);
    page.doSearch();
  },

  doSearch() {
    // The entry 全部 has an empty id, so choosing it leaves `scope.store` empty and this line puts
    // `ownDepartment` in its place.
    scope.store ||= ownDepartment;
    page.getDatas();
    page.getPieData();
    if (!isStoreUser()) return;
    $('.of-clerks').removeClass('dn');
    levelTable.getLevel();
    growthTable.getSale();
  },

  /** A tap on a head of either table of clerks. */
  onOrderClick(raise: string, head: JQuery) {
    if (head.closest('.growth').length) growthTable.sortGrowth(raise, head);
    else levelTable.sortLevels(raise, head);
  },

  getDatas() {
    record({
      service: worded('keloBrelService.service.vipCard.QueryPosVipCardDataAnalysisService', '查询会员人数失败'),
      at: '.overview',
      row: 'overview',
      query: ({ dates }) => ({ ...asked(dates), type: 4 }),
      fields: (found) => page.describeNumbers(found),
      loaded: (found) => noteMembers(number(found, 'total', 0)),
    });
  },

  describeNumbers: (found: ServerRecord): ServerRecord =>
    Object.fromEntries(numbers.map((name) => [name, figure(number(found, name))])),

  getPieData() {
    showBreakdown({ at: '.breakdown', chart: 'pic', query: ({ tab, dates }) => ({ ...asked(dates), data_type: tab }) });
  },

  onSelectDepot: oneAtATime(async () => {
    // The list is kept after the first success. A failed request leaves `stores` undefined, so the
    // next tap asks again.
    if (!stores) {
      const { USERID: user_id } = VekApi.getLoginUser();
      VekApiUI.loader.show();
      const service = 'keloBrelService.service.VqCheckDepotByDateQueryFilterService';
      const { success, data } = await request(service, { user_id, pageIndex: 0, pageSize: 100000 });
      if (!success) return void VekApiUI.showToast('获取店铺列表失败');
      stores = [{ DEPARTMENTNAME: '全部', DEPARTMENTID: '' }, ...rowsOf(data)];
    }
    // `textDefault` reverses the fallback in `doSearch`: when the store is `ownDepartment`, the
    // menu gets the empty id of 全部.
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择店铺',
      textData: stores,
      valueName: 'DEPARTMENTID',
      valueTextName: 'DEPARTMENTNAME',
      textDefault: scope.store === ownDepartment ? '' : scope.store,
    });
    // `value` is the whole chosen record, not its id, so 全部 passes this test although its id is
    // empty.
    if (!choice?.value) return;
    scope.store = text(choice.value, 'DEPARTMENTID');
    $('.store-name').text(text(choice.value, 'DEPARTMENTNAME'));
    page.doSearch();
  }),

  /** Shows the members behind a row; head office sees only figures. */
  onCommonListItemClick(row: ServerRecord) {
    if (!isOfOffice) VekApiUI.openWindow('base', 'vip-analysis-details', page.paramsOf(row));
  },

  // The details page reads these by name, so a change here must be made there too. The row's
  // `viptype_id` becomes `vip_type_id`.
  paramsOf: (row: ServerRecord): ServerRecord => ({
    title: '会员列表',
    content: 'html/vip/vip_analysis_details',
    depot_id: scope.store,
    data_type: text(row, 'data_type'),
    beg_date: period().start,
    end_date: period().end,
    vip_type_id: text(row, 'viptype_id'),
  }),
});
