import { $, definePage, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type List, type Loaded, oneAtATime, request, rowsOf, text } from 'kit';
import { takeSearch } from '../../_applications';
import { createMonthHead } from '../../_monthHead';
import { userId, visitService } from '../../_services';

const filter = { departmentTown: '', departmentName: '' };
const month = createMonthHead(new Date(), () => stores.reload());
const groups = new Map<string, JQuery>();
let cities: ServerRecord[] | undefined;
let stores: List<ServerRecord>;

/** Moves the rows of a page to their cities, which stand in the order in which their first store came. */
function group({ rows, page, list: place }: Loaded<ServerRecord>): void {
  if (page === 1) groups.clear();
  const elements = $(place).children('.row').toArray();
  rows.forEach((store, at) => {
    const city = text(store, 'department_city');
    const name = Vek.isNullOrEmpty(city) ? '其他' : city;
    if (!groups.has(name)) {
      const head = html`<div class="list-title">${name.replace('市', '')}</div>`;
      groups.set(name, $('<section>').append(head).insertBefore(elements[at]));
    }
    groups.get(name)!.append(elements[at]);
  });
}

/** The stores that the user looks after, by city, each leading to its attendance of a month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    stores = list({
      service: 'keloBrelService.checkonwork.VqCheckDepotOnWorkService',
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize }) => ({ user_id: userId, queryDate: month(), ...filter, pageindex, pageSize }),
      rows: (result) => rowsOf(result.data).filter((store) => text(store, 'department_name')),
      loaded: group,
    });
  },

  doSearch() {
    filter.departmentName = takeSearch();
    stores.reload();
  },

  chooseCity: oneAtATime(async () => {
    if (!cities) {
      const { success, data } = await request(`${visitService}.QueryDepartment_TownService`, { user_id: userId });
      if (!success) return void VekApiUI.showToast('获取城市列表失败');
      cities = [{ area_name: '全部', department_town: '' }, ...rowsOf(data)];
    }
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择城市',
      textData: cities,
      valueName: 'department_town',
      valueTextName: 'area_name',
      textDefault: filter.departmentTown,
    });
    if (!choice?.value) return;
    filter.departmentTown = text(choice.value, 'department_town');
    $('.city').text(text(choice.value, 'area_name'));
    stores.reload();
  }),

  openStore(store: ServerRecord) {
    const clerks = { title: '排班人数', content: 'html/depot/depot_kq_clerk' };
    VekApiUI.openWindow('base', 'depot_kq_clerk', { ...clerks, depot_id: text(store, 'department_id'), date: month() });
  },
});
