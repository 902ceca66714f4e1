import { api } from '../../runtime/api';
import { getJson } from '../../runtime/records';
import type { LoginUser } from '../../runtime/types';

/** The user who is logged in on this phone, even if the page itself works with the guest account. */
export const storedUser = (): LoginUser => getJson(api.storage('userinfo'));
