/*
 * Gives pages about the month's featured styles their request scope, whole-day period and sales
 * fields. A wrapped service looks up clerk and store at each call, marks `.list` with whether the
 * user is the manager, and sends the page's parameters with that scope. Without a clerk or a store
 * it answers an empty success and sends nothing.
 */
import { $, Brel, byRole, getClerkID, isStoreUser, type ServerRecord, VekApi, VekApiUI } from 'core';
import { money, number, request, text } from 'kit';
import type { Asking } from './_asking';

/**
 * A service about the month's featured styles, asked for the user's store. Only the store's manager sees the sales of all clerks.
 */
export const inOwnScope =
  (name: string): Asking =>
  async (params) => {
    const nothing = { success: true, msg: '', data: [] };
    const clerk_id = getClerkID();
    if (!clerk_id) return nothing;
    if (!isStoreUser()) {
      $('.list').attr('manager', 0);
      void VekApiUI.showToast('请选择店铺');
      return nothing;
    }
    return byRole((isManager) => {
      $('.list').attr('manager', Number(isManager));
      const scope = Brel.getDepotV2Query({ type: 2, depot_ids: VekApi.getLoginUser().DEPARTID, ...(!isManager && { clerk_id }) });
      // The scope is spread last, so it wins over a parameter of the same name.
      return request(`MiraBrelService.clothing.${name}`, { ...params, ...scope });
    });
  };

export const wholeDays = (first: string, last: string) => ({ beg_date: `${first} 00:00:00`, end_date: `${last} 23:59:59` });

export function salesFields(sales: ServerRecord): ServerRecord {
  const change = number(sales, 'hb_rate');
  return {
    price: money(number(sales, 'style_jprice')),
    amount: money(text(sales, 'sale_sum')),
    trend: change > 0 ? 'up' : change < 0 ? 'down' : '',
  };
}
