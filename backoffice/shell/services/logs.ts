import { now } from '../../server/days';
import { service } from '../../server/service';

service('com.kelo.web.service.appControl.AppControlInsertService', ({ db, user, params }) => {
  db.pageVisits.push({ at: now(), userId: user.id, entry: params });
});

service('com.kelo.web.service.mobilePhone.test.MobileUsersInsertService', ({ db, user, params }) => {
  db.logins.push({ at: now(), userId: user.id, entry: params });
});

service('MiraBrelService.Common.AddRequestLogService', ({ db, user, params }) => {
  db.requestLogs.push({ at: now(), userId: user.id, entry: params });
});
