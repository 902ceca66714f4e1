import { askRoles, type RequestResult, roleAs, type ServerRecord, VekApi } from 'core';
import { request, text } from 'kit';

/** The counts that open a list of members: the `query_type` of the list, the name, and the field in the row of a card type. */
export const counts = [
  { code: '10', name: '期初总人数', field: 'chu_vipcount' },
  { code: '11', name: '365天未购买人数', field: 'not_180' },
  { code: '12', name: '期末总人数', field: 'mo_vipcount' },
];

export const dataService = 'com.kelo.app.service.vipLdv.VipLdvDataQueryService';

/** The role in whose name the server was last asked. */
export let role_id = '';

/** A store's manager sees all of its members, a clerk only his own. All other users have neither role. */
export async function askAsOwnRole(service: string, timetype: string): Promise<RequestResult> {
  const roles = await askRoles();
  if (!roles.success) return roles;
  const [manager, clerk] = [roleAs(roles.data, 'store_manager'), roleAs(roles.data, 'store_clerk')];
  role_id = text(manager, 'store_manager') || text(clerk, 'store_clerk');
  return request(service, asked(timetype, role_id));
}

export function asked(timetype: string, role_id: string): ServerRecord {
  const { USERID: user_id, DEPARTID: depot_id } = VekApi.getLoginUser();
  return { user_id, depot_id, timetype, role_id };
}
