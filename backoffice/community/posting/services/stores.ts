/*
 * Supplies the choices for narrowing photo shows by place: the cities that have a store, and a
 * searchable, paged list of the stores. Both start from shops, so entries of the stores table of
 * another kind appear in neither.
 */
import type { Database } from '../../../server/database';
import { pageOf } from '../../../server/paging';
import { service } from '../../../server/service';
import { storeRow } from '../../../stores/rows';

const topic = 'com.kelo.app.service.comment';

const shops = (db: Database) => db.stores.filter(({ kind }) => kind === 'store');

service(`${topic}.QueryDeptCityService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.cities
    .filter(({ code }) => shops(db).some(({ cityCode }) => cityCode === code))
    .map(({ code, name }) => ({ city_code: code, city_name: name })),
);

service(
  `${topic}.FilterDeptByCityService`,
  { form: 'invoke', keys: 'pageindex pagesize city_code dept_name', search: 'dept_name' },
  (ask) => {
    const city = ask.text('city_code');
    // An empty city code means all cities; the name or code must match as well.
    const found = shops(ask.db).filter(({ cityCode, name, code }) => (!city || cityCode === city) && ask.matches(name, code));
    return pageOf(ask, found, (store) => storeRow(ask.db, store));
  },
);
