import { text } from 'kit';
import { visitService } from '../../_services';
import { userId } from '../../_user';
import { defineStoreVisit } from '../../shared/storeVisit';
import { createVisitMonth } from './_visitMonth';

const visit = { depot_id: device.page.params.depot_id, user_id: userId };

/** Here an inspector clocks his arrival at a store and his departure. */
export const page = defineStoreVisit({
  calendar: createVisitMonth(visit),
  timesOf: (store) => [text(store, 'in_date'), text(store, 'out_date')],
  saving: (type) => ({ service: `${visitService}.VqAddUserLogClockinService`, params: { ...visit, type } }),
});
