import { api } from '../../runtime/api';

/** Who is logged in and on which phone, as the server notes it for a login and for a binding. */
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
