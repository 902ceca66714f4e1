/*
 * Turns a store record into the flat row that the store services send. Some values go out under
 * two keys, such as the id as `department_id` and `depot_id`. Names of city, region, company and
 * manage type are looked up by code or id, and a failed lookup gives an empty string. So does a
 * null position, while a coordinate of 0 would stay 0.
 */
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Store } from './tables/places';

export const storeRow = (db: Database, store: Store) => ({
  department_id: store.id,
  depot_id: store.id,
  department_user_id: store.code,
  depot_user_id: store.code,
  department_name: store.name,
  depot_name: store.name,
  department_type: store.kind === 'store' ? '11' : '10',
  department_contact: store.contact,
  department_tel: store.tel,
  department_mobile: store.mobile,
  depot_mobile: store.supervisorMobile,
  department_province: store.province,
  department_city: store.city,
  department_district: store.district,
  department_add: store.address,
  department_city_code: store.cityCode,
  city_code: store.cityCode,
  city_name: db.cities.find((city) => city.code === store.cityCode)?.name ?? '',
  area_code: store.regionCode,
  area_name: db.regions.find((region) => region.code === store.regionCode)?.name ?? '',
  department_ico: store.picture,
  loc_x: store.lng ?? '',
  loc_y: store.lat ?? '',
  channel_id: store.channelId,
  dealer_id: store.companyId,
  dealer_name: byId(db.companies, store.companyId)?.name ?? '',
  manage_typeid: store.manageTypeId,
  manage_name: byId(db.manageTypes, store.manageTypeId)?.name ?? '',
});
