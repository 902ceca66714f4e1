/*
 * Lists the days on which a store's cashiers closed their tills, and opens the details of a day.
 * The chosen store is shared state: the header's event sets it, and both the next search and the
 * details page use it. Before a choice, the user's own store applies.
 */
import { Brel, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, number, shortTime, text } from 'kit';
import { periodTabs } from '../../../shared/periods';

const { window: wName, frame: fName } = device.page;
const ownStore = VekApi.getLoginUser().DEPARTID;
/** The store that was chosen in the header; undefined for the user's own. */
let department_id: number | undefined;
let doSearch: () => void;

/** The days of a store, with the number of closings by its cashiers. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    periodTabs({ first: '', hidesPresets: true });
    ({ reload: doSearch } = list({
      service: 'keloBrelService.cashierRecord.QueryDepotCashierListService',
      tabs: { 全部: '0,1', 待审批: '0', 已审批: '1' },
      pageSize: 10,
      query: ({ tab: state_query, dates, page: pageindex, size: pagesize }) => ({
        depot_id: department_id ?? ownStore,
        beg_date: dates.start,
        end_date: dates.end,
        state_query,
        pageindex,
        pagesize,
      }),
      fields(row) {
        const date = Dates.getDate(text(row, 'query_date'));
        const [submit_cashier_num, un_check_nums] = ['submit_cashier_num', 'un_check_nums'].map((name) => number(row, name, 0));
        return {
          date: shortTime(date),
          weekday: date ? Dates.format(date, 'EE') : '',
          submit_cashier_num,
          un_check_nums,
          isDone: !un_check_nums,
        };
      },
    }));
    // Must come after the list is set up, because doSearch has no value until then. The window and
    // frame limit the callbacks to events for this page.
    VekApiUI.addEventCallback('onRefreshDepotZzSp', doSearch, wName, fName);
    VekApiUI.addEventCallback('onHeadChooseAllDepot', page.switchStore, wName, fName);
    void page.showStore();
  },

  /** Shows the header's store chooser at once, and the store's name when it is loaded. */
  async showStore() {
    const show = (store: ServerRecord) => VekApiUI.callFunction(wName, '', 'setHeadChooseDepot', store);
    void show({ DEPARTMENT_ID: ownStore, DEPARTMENT_NAME: '当前店铺' });
    const store = await Brel.getDepotInfo(ownStore);
    // The name may arrive after the user has already chosen another store, and must not put the
    // header back to her own.
    if (text(store, 'DEPARTMENT_NAME') && department_id === undefined) void show({ ...store, DEPARTMENT_ID: ownStore });
  },

  switchStore(store: ServerRecord) {
    const id = number(store, 'department_id', 0);
    // An event without a usable store id keeps the current store and starts no search.
    if (id <= 0) return;
    department_id = id;
    doSearch();
  },

  // Without a choice no depot_id is passed, and the details page falls back to the user's own
  // store.
  toDetails(row: ServerRecord) {
    VekApiUI.openWindow('base', 'zazh_s_details', {
      title: '扎帐审批详情',
      content: 'html/depot/zazh_s_details',
      query_date: text(row, 'query_date'),
      ...(department_id && { depot_id: department_id }),
    });
  },
});
