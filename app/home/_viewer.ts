import { VekApi, type LoginUser } from 'core';

/** For whom the page is, and in which store: an answer that was asked for by somebody else comes too late. */
export function viewer(): string {
  const { USERID = '', DEPARTID = '' } = VekApi.getLoginUser();
  return `${USERID} ${DEPARTID}`;
}

export const isLoggedIn = (): boolean => Boolean(VekApi.getLoginUser().SESSIONKEY);

/** The id of the user's store. For who has none the server writes nothing, or 0. */
export function storeId(): string {
  const id = String(VekApi.getLoginUser().DEPARTID ?? '');
  return id === '0' ? '' : id;
}

/** Changes the stored user, unless somebody else has logged in since `asker` asked. */
export function remember(asker: string, change: Partial<LoginUser>): void {
  if (asker === viewer()) VekApi.getLoginUser({ ...VekApi.getLoginUser(), ...change });
}
