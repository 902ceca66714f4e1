/*
 * Answers in two steps which cities have stores and which stores lie in one of them. The first
 * service counts stores by city code, for the caller's stores and for all; the second takes such a
 * code and returns full rows.
 */
import { visibleStores } from '../../server/ask';
import { storeRow } from '../rows';
import { service, type Ask } from '../../server/service';

const ownStores = (ask: Ask) => visibleStores(ask.db, ask.user).filter((store) => ask.matches(store.name, store.code));
const allStores = (ask: Ask) => ask.db.stores.filter((store) => store.kind === 'store' && ask.matches(store.name, store.code));

/** The cities of these stores, with the number of stores in each city. */
function cities({ db }: Ask, stores: ReturnType<typeof ownStores>) {
  const itemList = db.cities.flatMap(({ code, name }) => {
    const count = stores.filter((store) => store.cityCode === code).length;
    // An empty array adds nothing in `flatMap`, so cities without a matching store drop out.
    return count ? { department_city_code: code, department_city: name, count } : [];
  });
  return { count: stores.length, itemList };
}

service('com.kelo.service.check.QueryDepotListService', { form: 'invoke', keys: 'user_id checkName type' }, (ask) => ({
  queryMyDepot: cities(ask, ownStores(ask)),
  queryAllDepot: cities(ask, allStores(ask)),
}));

// Type "2" searches all stores, any other value only the caller's own.
service('com.kelo.service.check.QueryDepotListTwoService', { form: 'invoke', keys: 'user_id checkName type city_code' }, (ask) =>
  (ask.text('type') === '2' ? allStores(ask) : ownStores(ask))
    .filter((store) => store.cityCode === ask.text('city_code'))
    .map((store) => storeRow(ask.db, store)),
);
