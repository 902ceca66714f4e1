import { VekApi } from 'core';

const { USERID: user_id, USERTYPE, DEPARTID = '' } = VekApi.getLoginUser();
const isOf = (type: string) => String(USERTYPE) === type;

/** Whose articles a list shows. Head office reads those of all stores. */
export const reader = { user_id, isBoss: isOf('0') ? 1 : 0, depot_id: isOf('0') ? '' : DEPARTID };

/** The same in the words of the services that count what is unread: 0 store, 2 branch, 1 all others. */
export const level = isOf('2') ? '0' : isOf('1') ? '2' : '1';
export const storeId = DEPARTID;
/** Only a store's own staff are counted for their store. */
export const ownStoreId = isOf('2') ? DEPARTID : '';
