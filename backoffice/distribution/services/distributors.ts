import { service } from '../../server/service';

/** Whether a user also sells as a distributor: "0" no, "1" yes, "2" frozen. */
service('MiraBrelService.drp.background.common.QueryUserIdentityService', { form: 'invoke', keys: 'user_id' }, ({ db, text }) => {
  const found = db.distributors.find(({ userId }) => userId === text('user_id'));
  return !found ? '0' : found.isFrozen ? '2' : '1';
});
