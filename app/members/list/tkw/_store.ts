import { $, Brel, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { listed } from '../_listed';

const { depot_id } = device.page.params;

/** False until the list has looked for a store once. The first time, the user isn't told to choose one. */
let hasChecked = false;

export const storeId = (): string => text(VekApiUI._d_depot_filter, 'depot_ids');

const showName = (name: string) =>
  void VekApiUI.callFunction(device.page.window, '', 'changeSubTitle', [device.page.frame, name]);

/** Sets the store for a new user: store staff get their own store, all others the opener's or none. */
export function resetStore(): void {
  const depot_ids = isStoreUser() ? String(VekApi.getLoginUser().DEPARTID) : depot_id;
  VekApiUI._d_depot_filter = depot_ids ? { depot_ids } : {};
  $('[tap="onDepotFilterClick"]').toggleClass('dn', Boolean(depot_ids));
  if (hasChecked) showName('');
  hasChecked = false;
}

export function checkDepotChoose(): boolean {
  if (!storeId() && hasChecked) void VekApiUI.showToast('请选择店铺');
  hasChecked = true;
  return Boolean(storeId());
}

/** Lets the user choose a store. True if he has chosen one. */
export async function chooseStore(): Promise<boolean> {
  const options = { ...VekApiUI._d_depot_filter, single: '1' };
  return Boolean(await Brel.chooseDepotV2(options, (_, stores) => showName(text(stores, 'depot_names'))));
}

/** The store, the filter and the clerk that limit the list and the counts. */
export function getScope(): ServerRecord {
  const isOwn = isStoreUser() && String(listed._d_vip_filter.selfExtend) === '1';
  return {
    ...Brel.getDepotV2Query(),
    ...listed._d_vip_filter,
    ...VekApiUI._d_depot_filter,
    ...(isOwn && { vip_extend_id: VekApi.getLoginUser().USERID }),
  };
}

/** Like `getScope`, for a list: its service also wants the hours of the first and the last day. */
export function getListScope(): ServerRecord {
  const scope = getScope();
  if (scope.active_beg) scope.active_beg += ' 00:00:00';
  if (scope.active_end) scope.active_end += ' 23:59:59';
  return scope;
}
