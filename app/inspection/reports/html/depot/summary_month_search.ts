/*
 * Lists the user's stores by city and opens the monthly summaries of a tapped one. Chooser and
 * list depend on each other: a new city reloads the list, and the list's query reads the city's
 * code.
 */
import { definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { createCityChooser } from '../../../../pickers/shared/cityChooser';
import { listStoresByCity } from '../../../../pickers/shared/storesByCity';

const { USERID: user_id } = VekApi.getLoginUser();

/** The user's stores. Each leads to what its manager wrote. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    // `stores` is declared only on the next line. The callback may name it, because it runs later,
    // when a city is chosen.
    const city = createCityChooser(() => stores.reload());
    const stores = listStoresByCity(city, {
      service: 'keloBrelService.serviceCkdepot.VqCheckDeportPeopleSumQueryService',
      // This service expects `pageSize` with a capital S, unlike the list by store in the
      // inspection records.
      query: ({ page: pageindex, size: pageSize, search }) => ({
        user_id,
        pageindex,
        pageSize,
        checkName: search.trim(),
        department_town: city.code(),
      }),
    });
  },

  doPhoneCall: (store: ServerRecord) => void device.phone.call(text(store, 'department_mobile')),

  toDepotSummaryMonth(depotInfo: ServerRecord) {
    const content = 'html/depot/summary_month';
    const params = { title: '店长月总结查询', content, depot_id: text(depotInfo, 'department_id'), depotInfo };
    VekApiUI.openWindow('base', 'depot_summary_month', params);
  },
});
