import { api } from '../../runtime/api';

/** The logged-in user and the phone, as the server records them for a login and for a binding. */
export function userOnPhone() {
  const { DEPARTID, USERID } = api.getLoginUser();
  const facts = globalThis.device?.facts;
  return {
    depot_id: DEPARTID,
    user_id: USERID,
    systemversion: facts?.systemVersion,
    device_id: facts?.deviceId,
    device_model: [facts?.name, facts?.model].filter(Boolean).join('-'),
    systemtype: facts?.system,
  };
}
