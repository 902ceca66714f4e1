import { VekApi } from 'core';

const { USERID: user_id, USERTYPE, DEPARTID = '' } = VekApi.getLoginUser();
const isOf = (type: string) => String(USERTYPE) === type;

/** The parameters that name the reader. Head office sees the articles of all stores. */
export const reader = { user_id, isBoss: isOf('0') ? 1 : 0, depot_id: isOf('0') ? '' : DEPARTID };

/** The kind of user, as the services for unread articles name it: 0 store, 2 branch, 1 all others. */
export const level = isOf('2') ? '0' : isOf('1') ? '2' : '1';
export const storeId = DEPARTID;
/** The store's id for staff of a store; "" for all others. */
export const ownStoreId = isOf('2') ? DEPARTID : '';
