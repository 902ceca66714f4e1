// The stores, clerks and days that a report is about.
import { $, Brel, byRole, Dates, definePage, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

const user = VekApi.getLoginUser();

/** The user's id, under the name that the services expect. */
export const user_id = user.USERID;
export const ownStore = String(user.DEPARTID ?? '');

const wholeDays = (start?: string, end?: string) => ({ beg_date: `${start} 00:00:00`, end_date: `${end} 23:59:59` });

/** The days that are chosen in the page's date strip. */
export const chosenDays = () => wholeDays(VekApiUI._d_begdate, VekApiUI._d_enddate);

export function thisMonth() {
  const { start, end } = Dates.getCurMonthRange(new Date());
  return wholeDays(start, end);
}

/** The parameters for opening another page with the same days. */
export const sameDays = () => ({
  dateType: VekApiUI._d_chooseDateType,
  begDate: VekApiUI._d_begdate,
  endDate: VekApiUI._d_enddate,
});

/** Asks for figures about members. A clerk gets only her own, and the manager those of the whole store. */
export async function askOfMembers(
  params: ServerRecord,
  ask: (scope: ServerRecord) => Promise<RequestResult>,
): Promise<RequestResult> {
  if (!isStoreUser()) return ask(params);
  return byRole((isManager) => ask({ ...params, depot_ids: ownStore, ...(!isManager && { clerk_id: user_id }) }));
}

/** Lets head office staff choose stores. The button shows whether a choice was made. */
export function offerStores(isOffered: boolean, changed: () => void): void {
  $('.choose-stores').toggleClass('dn', !isOffered);
  definePage({
    async onDepotFilterClick(_record: unknown, button: HTMLElement) {
      const filter = await Brel.chooseDepotV2({ ...VekApiUI._d_depot_filter, single: '0' });
      if (!filter) return;
      const count = text(filter, 'depot_ids').split(',').filter(Boolean).length;
      $(button)
        .toggleClass('active', Object.values(filter).some(Boolean))
        .text(count ? `店铺 ${count}` : '店铺');
      changed();
    },
  });
}
