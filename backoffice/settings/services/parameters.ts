/*
 * Serves the settings and dictionaries that the app reads. `parameter` looks up a single setting
 * and is also meant for other modules, while `dictionary` stands behind several service names that
 * differ in form and keys.
 */
import type { Database } from '../../server/database';
import { service, type Takes } from '../../server/service';

/** The value of a setting for a store or a user, or else for the company; "" when there is none. */
export function parameter(db: Database, code: string, scopeId = ''): string {
  const settings = db.parameters.filter((found) => found.code === code);
  // The narrower scope wins even if its value is "", since `??` passes on only when no setting is
  // found. The company's own value is the one with an empty `scopeId`.
  return (settings.find((found) => found.scopeId === scopeId) ?? settings.find((found) => !found.scopeId))?.value ?? '';
}

// A setting of "{origin}/shop" comes back with the address of this server in front. An empty or
// unknown setting is answered with "空" instead of an empty text.
service(
  'miraBillsService.archives.QuerySysParameterService',
  {
    form: 'invokeV3Java',
    keys: 'v1{ param_code ads_id }',
    whose: { ads_id: 'anybody: the phone reads settings before it knows whose' },
    forGuests: true,
  },
  (ask) => parameter(ask.db, ask.text('param_code'), ask.text('ads_id')).replace('{origin}', ask.origin) || '空',
);

service('getAppConfig', { form: 'invoke', keys: 'key' }, (ask) => (ask.text('key') === 'PayUrl' ? `${ask.origin}/shop/pay` : ''));

/** The entries of a dictionary. Calls name it by table and field, mostly with the group in front. */
function dictionary(db: Database, group: string, table: string, field: string, parentCode = '') {
  // The list "1004 P0250 BILL_BACK_REASON" is found by its end, "P0250 BILL_BACK_REASON", and by
  // its start, "1004". An empty group fits every list. An empty `parentCode` gives the top
  // entries; "1" gives only the details below entry 1.
  return db.dictionary
    .filter(
      (entry) =>
        `${entry.list} `.endsWith(`${table} ${field} `) && entry.list.startsWith(group) && entry.parentCode === parentCode,
    )
    .map(({ code, name }) => ({ dict_code: code, dict_id: code, dict_name: name }));
}

for (const [name, takes] of Object.entries<Takes>({
  'miraBillsService.archives.QueryDictService': {
    form: 'invokeV3Java',
    keys: 'v1{ dict_group_id property_table property_field dict_parent_code? bill_user_key? }',
  },
  'Vek.Q71.API.dll/Vek.Q71.API/Q71_OutPut_DictPropertyList': {
    form: 'invoke',
    keys: 'property_table dict_group_id property_field',
  },
  'MiraBrelService.service.background.QueryAppTypeListService': { form: 'invoke', keys: 'property_table property_field' },
})) {
  service(name, takes, (ask) =>
    dictionary(
      ask.db,
      ask.text('dict_group_id'),
      ask.text('property_table'),
      ask.text('property_field'),
      ask.text('dict_parent_code'),
    ),
  );
}
