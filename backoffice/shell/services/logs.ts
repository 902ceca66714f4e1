/*
 * Records what the phones report: page visits, sign-ins and requests. Each handler appends one
 * entry with the time and returns nothing.
 */
import { now } from '../../server/days';
import { service } from '../../server/service';

service(
  'com.kelo.web.service.appControl.AppControlInsertService',
  {
    form: 'invoke',
    keys: 'depot_id user_id user_name html_name menu_id? function_name? app_type',
    whose: { menu_id: 'anybody: all stores have the same menus' },
  },
  ({ db, user, params }) => {
    // The entry is filed under the id of `user`, not under the `user_id` in the call. What was
    // sent is kept as a whole in `entry`, so a new key needs no change here.
    db.pageVisits.push({ at: now(), userId: user.id, entry: params });
  },
);

service(
  'com.kelo.web.service.mobilePhone.test.MobileUsersInsertService',
  {
    form: 'invoke',
    keys: 'depot_id user_id app_type systemversion device_id device_model systemtype operator connectiontype province? city? area?',
    whose: { device_id: 'anybody: it is the phone' },
  },
  ({ db, user, params }) => {
    db.logins.push({ at: now(), userId: user.id, entry: params });
  },
);

service(
  'MiraBrelService.Common.AddRequestLogService',
  {
    form: 'invoke',
    keys: 'user_id device_id service_code service_sub_code state error req_data',
    whose: { device_id: 'anybody: it is the phone' },
  },
  ({ db, user, params }) => {
    // The `state` and `error` that the phone sends are stored without being interpreted.
    db.requestLogs.push({ at: now(), userId: user.id, entry: params });
  },
);
