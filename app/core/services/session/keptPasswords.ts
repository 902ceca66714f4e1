import { api } from '../../runtime/api';

/** The password kept on this phone for a user's silent login; empty when there is none. */
export const getPassword = async (usercode = api.getLoginUser()._usercode): Promise<string> =>
  (usercode && (await globalThis.device?.secrets.get(`password:${usercode}`))) || '';

/** Keeps it where only the app can read it. */
export const keepPassword = async (usercode: string, password: string): Promise<void> =>
  void (await globalThis.device?.secrets.set(`password:${usercode}`, password));
