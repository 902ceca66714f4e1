import { VekApi } from 'core';

/** How services name the user. */
export const me = () => ({ user_id: VekApi.getLoginUser().USERID });
