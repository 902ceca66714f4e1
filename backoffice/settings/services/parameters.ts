import type { Database } from '../../server/database';
import { service } from '../../server/service';

/** A setting's value for a store or user, else the company's; "" when there is none. */
export function parameter(db: Database, code: string, scopeId = ''): string {
  const settings = db.parameters.filter((found) => found.code === code);
  return (settings.find((found) => found.scopeId === scopeId) ?? settings.find((found) => !found.scopeId))?.value ?? '';
}

service(
  'miraBillsService.archives.QuerySysParameterService',
  (ask) => parameter(ask.db, ask.text('param_code'), ask.text('ads_id')).replace('{origin}', ask.origin) || '空',
);

service('getAppConfig', (ask) => (ask.text('key') === 'PayUrl' ? `${ask.origin}/shop/pay` : ''));

/** The lists are asked for by table and field, mostly with their group before them. */
function dictionary(db: Database, group: string, table: string, field: string, parentCode = '') {
  return db.dictionary
    .filter(
      (entry) =>
        `${entry.list} `.endsWith(`${table} ${field} `) && entry.list.startsWith(group) && entry.parentCode === parentCode,
    )
    .map(({ code, name }) => ({ dict_code: code, dict_id: code, dict_name: name }));
}

for (const name of ['miraBillsService.archives.QueryDictService', 'MiraBrelService.service.background.QueryAppTypeListService']) {
  service(name, (ask) =>
    dictionary(
      ask.db,
      ask.text('dict_group_id'),
      ask.text('property_table'),
      ask.text('property_field'),
      ask.text('dict_parent_code'),
    ),
  );
}
