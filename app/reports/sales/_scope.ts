// Whose sales a report is about, and of which days.
import { $, Brel, byRole, Dates, definePage, isStoreUser, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { text } from 'kit';

const user = VekApi.getLoginUser();

/** As the server wants it in each request. */
export const user_id = user.USERID;
export const ownStore = String(user.DEPARTID ?? '');

const wholeDays = (start?: string, end?: string) => ({ beg_date: `${start} 00:00:00`, end_date: `${end} 23:59:59` });

/** The days of the date strip. */
export const chosenDays = () => wholeDays(VekApiUI._d_begdate, VekApiUI._d_enddate);

export function thisMonth() {
  const { start, end } = Dates.getCurMonthRange(new Date());
  return wholeDays(start, end);
}

/** The days of the date strip, for a page that opens on the same ones. */
export const sameDays = () => ({
  dateType: VekApiUI._d_chooseDateType,
  begDate: VekApiUI._d_begdate,
  endDate: VekApiUI._d_enddate,
});

/** What members bring is a clerk's own affair: only the manager sees that of the whole store. */
export async function askOfMembers(
  params: ServerRecord,
  ask: (scope: ServerRecord) => Promise<RequestResult>,
): Promise<RequestResult> {
  if (!isStoreUser()) return ask(params);
  return byRole((isManager) => ask({ ...params, depot_ids: ownStore, ...(!isManager && { clerk_id: user_id }) }));
}

/** Lets people of head office choose stores with the page's button, whose look tells that some are chosen. */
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
