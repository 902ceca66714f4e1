import { $, definePage, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { covered, flag, list, type List, oneAtATime, onPull, request, rowsOf, text } from 'kit';
import { takeSearchText } from '../../../../goods/shared/searchBox';

const topic = 'com.kelo.app.service.comment';

let stores: List<ServerRecord>;
let cities: ServerRecord[] | undefined;
let city: ServerRecord = {};
/** Whether all stores are chosen, including those that load when the user scrolls on. */
let isAll = false;
/** The last search text. The box may already hold another one that the user is typing. */
let words = '';

const chips = () => $('.stores .vek-op');

/** Lets the user choose the stores whose photo shows are listed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    onPull(() => page.doSearch());
    stores = list({
      service: `${topic}.FilterDeptByCityService`,
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({
        pageindex,
        pagesize,
        city_code: text(city, 'city_code'),
        dept_name: words,
      }),
      fields: (store) => ({ state: isAll || flag(store, 'checked') ? 'checked' : '' }),
    });
  },

  doSearch(typed?: string) {
    words = takeSearchText(typed, { inCapitals: true });
    stores.reload();
  },

  doFilter: oneAtATime(async () => {
    if (!cities) {
      const { success, msg, data } = await covered(request(`${topic}.QueryDeptCityService`));
      if (!success) return void VekApiUI.showToast(msg || '获取城市列表失败');
      const named = rowsOf(data).map((one) => ({ ...one, city_name: text(one, 'city_name', 'city_code') }));
      cities = [{ city_name: '全部', city_code: '' }, ...named];
    }
    const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: '请选择城市',
      textAlign: 'left',
      textData: cities,
      valueName: 'city_code',
      valueTextName: 'city_name',
      textDefault: text(city, 'city_code'),
    });
    if (!choice?.value) return;
    city = choice.value;
    $('.city').text(text(city, 'city_name'));
    page.doSearch();
  }),

  onTypeOpClick(_: unknown, chip: HTMLElement) {
    onVekOpClick(chip);
    isAll = !chips().is(':not(.checked)');
    void VekApiUI.callFunction(device.page.window, '', 'selectAll', isAll);
  },

  /** The footer's chip "全选" chooses every store, or none. */
  doSelectAllDepot(isChecked: boolean) {
    isAll = isChecked;
    chips().toggleClass('checked', isChecked);
  },

  /** The footer's button hands over the choice. */
  sure() {
    const city_code = text(city, 'city_code');
    const isEvery = isAll && !city_code;
    const ids = isEvery ? [] : Array.from(chips().filter('.checked'), (chip) => `${chip.getAttribute('val')},`);
    const { preWin, preFrame } = device.page.params;
    const answer = { ids: ids.join(''), filter_type: isEvery ? 0 : 1, city_code };
    VekApiUI.sendEvent('doDepotSelected', answer, preWin, preFrame);
    device.windows.close();
  },
});
