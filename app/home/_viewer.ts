import { VekApi, type LoginUser } from 'core';

/** The user and store that the page shows. An answer is dropped if this has changed since its request. */
export function viewer(): string {
  const { USERID = '', DEPARTID = '' } = VekApi.getLoginUser();
  return `${USERID} ${DEPARTID}`;
}

export const isLoggedIn = (): boolean => Boolean(VekApi.getLoginUser().SESSIONKEY);

/** The id of the user's store; "" without a store, for which the server sends nothing or 0. */
export function storeId(): string {
  const id = String(VekApi.getLoginUser().DEPARTID ?? '');
  return id === '0' ? '' : id;
}

/** Changes the stored user, unless another user has logged in since `asker` made the request. */
export function remember(asker: string, change: Partial<LoginUser>): void {
  if (asker === viewer()) VekApi.getLoginUser({ ...VekApi.getLoginUser(), ...change });
}
