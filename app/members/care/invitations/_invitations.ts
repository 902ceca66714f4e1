import { byRole, isStoreUser, type RequestResult, VekApi, VekApiUI } from 'core';
import { nextYear } from 'kit';

export const path = 'mira-service-mobile/api/mobile/vipinvite';

/** The clerk and the store whose invitations the page shows, as its opener says. */
export const { clerkId = '', departmentId = '' } = device.page.params as Record<string, string | undefined>;

type Ask = (clerk: string) => Promise<RequestResult>;

/** Unless the opener names a clerk, a store's clerk sees his own invitations, and everybody else those of all clerks. */
export const askOfClerk = (ask: Ask): Promise<RequestResult> =>
  clerkId || !isStoreUser() ? ask(clerkId) : byRole((isManager) => ask(isManager ? '' : String(VekApi.getLoginUser().USERID)));

/** A member is expected until the end of her day. */
export const endOf = (day: string): string => `${day} 23:59:59`;

/** Asks for the day of an appointment. */
export async function askDay(shown: string, isAllowed: (day: string) => boolean): Promise<string | undefined> {
  const day = (await VekApiUI.showDateChoose({ type: 'date', date: shown, endyear: nextYear() }))?.date;
  if (!day || isAllowed(day)) return day;
  return void VekApiUI.showToast('请选择今天以后的日期');
}

/** The first and the last moment of a period, as the services want them. */
export const periodOf = ({ start_date, end_date }: Record<string, string>) => ({
  begDate: `${start_date} 00:00:00`,
  endDate: endOf(end_date!),
});
