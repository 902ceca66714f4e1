import { VekApi } from 'core';

/** The parameter that names the user. */
export const me = () => ({ user_id: VekApi.getLoginUser().USERID });
