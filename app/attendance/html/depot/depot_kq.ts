/*
 * Lists the stores of a user for a chosen month and city, and opens the clerks of the tapped
 * store. The month head, the city chooser and the search field all feed one query, and a change of
 * month or city reloads the list.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { type List, text } from 'kit';
import { createCityChooser } from '../../../pickers/shared/cityChooser';
import { listStoresByCity } from '../../../pickers/shared/storesByCity';
import { createMonthHead } from '../../_monthHead';
import { userId } from '../../_user';

/**
 * The callback names stores before it is set, which works because it runs later. It must not be
 * called before ready() has created the list.
 */
const month = createMonthHead(new Date(), () => stores.reload());
let stores: List<ServerRecord>;

/** The stores that the user looks after, by city. Each leads to its attendance of a month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    const city = createCityChooser(() => stores.reload());
    stores = listStoresByCity(city, {
      service: 'keloBrelService.checkonwork.VqCheckDepotOnWorkService',
      query: ({ page: pageindex, size: pageSize, search }) => ({
        user_id: userId,
        queryDate: month(),
        departmentTown: city.code(),
        departmentName: search.trim(),
        pageindex,
        pageSize,
      }),
    });
  },

  openStore(store: ServerRecord) {
    const clerks = { title: '排班人数', content: 'html/depot/depot_kq_clerk' };
    // The window gets the month shown here, so the clerks' figures start with the same one.
    VekApiUI.openWindow('base', 'depot_kq_clerk', { ...clerks, depot_id: text(store, 'department_id'), date: month() });
  },
});
