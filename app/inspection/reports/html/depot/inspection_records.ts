/*
 * Offers inspections in three tabs, by store, by inspector and by day, and opens the details of a
 * tapped row. `lists` ties the tabs together: a tab's `type` is the index of its list, so the
 * order of the pushes in `ready` must match the tab names. Index 2 is the list by day, which a new
 * store or period reloads. Both choices are kept at module level, and that list's query reads them
 * whenever it asks.
 */
import { $, Dates, datesOf, definePage, getLocation, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, dayOf, list, type List, number, oneAtATime, onNewDay, request, rowsOf, text, today } from 'kit';
import { createCityChooser } from '../../../../pickers/shared/cityChooser';
import { listStoresByCity } from '../../../../pickers/shared/storesByCity';

const { USERID: user_id } = VekApi.getLoginUser();
const older = 'keloBrelService.serviceCkdepot';
const pageSize = 15;
const ownDays = '4';

const lists: List<ServerRecord>[] = [];
let stores: ServerRecord[] | undefined;
let store: ServerRecord | undefined;
/** The days of the reports; undefined until the user has chosen any. */
let period: Dates.DayRange | undefined;
let position: ServerRecord = {};

/** Asks for the stores. They come with their distances if the phone knows its position. */
async function askStores(asked: ServerRecord): Promise<RequestResult> {
  // The phone is located for the first page only. Later pages reuse `position`, so the distances
  // within one list start from the same place. If locating fails, the old position is dropped and
  // the stores are asked for without `loc_x` and `loc_y`.
  if (asked.pageindex === 1) {
    const place = await getLocation(null, ({ msg }) => VekApiUI.showToast(`定位失败: ${msg}`), true);
    position = place ? { loc_x: place.lon, loc_y: place.lat } : {};
  }
  return request(`${older}.VqCheckDeportQueryService`, { ...asked, ...position });
}

/**
 * A row without a usable end date shows two dashes.
 */
const lastCheckDate = (row: ServerRecord) => dayOf(text(row, 'end_date')) || '--';

/** The inspections, to be looked up by store, by inspector or by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    // The list of inspectors begins with this month.
    $('.common-date-types [val="3"]').trigger('click');
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: ['按店', '按人', '按日期'].map((name, type) => ({ name, attr: { type } })),
      // While `lists` is still empty, during the set-up in `ready`, a click on a tab reloads
      // nothing.
      onTabClick: (tab) => lists[Number($(tab).attr('type'))]?.reload(),
    });
    lists.push(page.listStores(), page.listPeople(), page.listReports());
    // Applying the active period again moves "today" on to the new date.
    onNewDay(() => page.choosePeriod($('.periods > .active').attr('val')!));
  },

  listStores() {
    // `lists[0]` is the list made right here. It is looked up only when the callback runs, because
    // `ready` stores it after this method has returned.
    const city = createCityChooser(() => lists[0]!.reload());
    return listStoresByCity(city, {
      service: askStores,
      at: '.stores',
      row: 'store',
      query: ({ page: pageindex, size: pagesize, search }) => ({
        user_id,
        pageindex,
        pagesize,
        department_name: search.trim(),
        department_town: city.code(),
      }),
      // The service can send a sentence about an unclear address in place of a distance. It is cut
      // out, and what is then empty shows as two dashes.
      fields: (row) => ({
        lastCheckDate: lastCheckDate(row),
        distance: text(row, 'distance').replace('该店铺地址坐标不明确', '') || '--',
      }),
    });
  },

  listPeople: () =>
    list({
      service: `${older}.QueryCheckDeportByOfficePeopleService`,
      at: '.inspect-users',
      row: 'person',
      pageSize,
      query: ({ page: pageindex, size: pagesize, search, dates }) => ({
        user_id,
        pageindex,
        pagesize,
        search_query: search.trim(),
        beg_date: dates.start,
        end_date: dates.end,
      }),
      fields: (person) => ({ stores: number(person, 'COUNTDEPOT'), visits: number(person, 'NUMDEPOT') }),
    }),

  listReports: () =>
    list({
      service: 'keloBrelService.service.VqCheckDepotByDateQueryService',
      at: '.inspect-dates',
      row: 'report',
      pageSize,
      query: ({ page: pageindex, size: pagesize, search }) => ({
        user_id,
        pageindex,
        pagesize,
        searchstr: search.trim(),
        ...page.datesOfReports(),
        departmentId: text(store, 'DEPARTMENTID'),
      }),
      fields: (report) => ({ lastCheckDate: lastCheckDate(report) }),
    }),

  datesOfReports() {
    // Until days have been chosen, the list covers the current month.
    const { start: begdate, end: enddate } = period ?? Dates.getCurMonthRange(new Date());
    return { begdate, enddate };
  },

  onSelectDepot: oneAtATime(async () => {
    // Loaded on the first tap and then kept; a failure leaves `stores` undefined, so the next tap
    // asks again. The entry with the empty id goes first and lifts the limit to one store.
    if (!stores) {
      const everyone = { user_id, pageIndex: 0, pageSize: 100000 };
      const { success, data } = await covered(request('keloBrelService.service.VqCheckDepotByDateQueryFilterService', everyone));
      if (!success) return void VekApiUI.showToast('获取店铺列表失败');
      stores = [{ DEPARTMENTNAME: '全部', DEPARTMENTID: '' }, ...rowsOf(data)];
    }
    const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: '请选择店铺',
      textData: stores,
      valueName: 'DEPARTMENTID',
      valueTextName: 'DEPARTMENTNAME',
      textDefault: text(store, 'DEPARTMENTID'),
    });
    if (!choice?.value) return;
    store = choice.value;
    $('.depot').text(text(store, 'DEPARTMENTNAME'));
    lists[2]!.reload();
  }),

  /** Today ("1"), this week, this month, or days of the user's own. These begin with the days that were chosen before. */
  onQueryTypeClick(type: string, isNew: boolean) {
    if (isNew) page.choosePeriod(type);
  },

  choosePeriod(type: string) {
    // The later spreads win: the dates of the type come first, then the period from before, then
    // today. After a week of 2024-05-06 to 2024-05-12, the user's own days bring no dates of their
    // own and so begin with that week.
    page.setPeriod({ start: today(), end: today(), ...period, ...datesOf(type, true) });
    $('.own-days').toggleClass('dn', type !== ownDays);
  },

  setPeriod(days: Dates.DayRange) {
    // Must be set before the reload, whose query reads it through `datesOfReports`.
    period = days;
    $('[end="start"]').text(days.start);
    $('[end="end"]').text(days.end);
    lists[2]!.reload();
  },

  async doChooseDate(_: unknown, button: HTMLElement) {
    // The button's `end` attribute says which bound it changes, "start" or "end", and serves as
    // the key into the period. The other bound stays, and a picker closed without a date changes
    // nothing.
    const end = button.getAttribute('end') as keyof Dates.DayRange;
    const choice = await VekApiUI.showDateChoose({ type: 'date', date: period![end] });
    if (dayOf(choice?.date)) page.setPeriod({ ...period!, [end]: dayOf(choice?.date) });
  },

  toDepotInspection(depot_info: ServerRecord) {
    const content = 'html/depot/inspection_record_depot';
    const params = { title: '巡店报告', content, depot_id: text(depot_info, 'department_id'), depot_info };
    VekApiUI.openWindow('base', 'inspection_record_depot', params);
  },

  toUserInspection(_userInfo: ServerRecord) {
    const content = 'html/depot/inspection_record_user';
    const params = { title: '巡店报告', content, user_id: text(_userInfo, 'user_id'), _userInfo };
    VekApiUI.openWindow('base', 'inspection_record_user', params);
  },

  toDepotDateInspection(report: ServerRecord) {
    const content = 'html/depot/inspection_record';
    VekApiUI.openWindow('base', 'inspection_record', { title: '巡店报告详情', content, id: text(report, 'id') });
  },
});
