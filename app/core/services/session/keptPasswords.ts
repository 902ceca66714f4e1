import { api } from '../../runtime/api';

/** The password that this phone keeps to log a user in again; empty when there is none. */
export const getPassword = async (usercode = api.getLoginUser()._usercode): Promise<string> =>
  (usercode && (await globalThis.device?.secrets.get(`password:${usercode}`))) || '';

/** Keeps a password in the phone's secure store, which only this app can read. */
export const keepPassword = async (usercode: string, password: string): Promise<void> =>
  void (await globalThis.device?.secrets.set(`password:${usercode}`, password));
