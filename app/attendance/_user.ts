import { VekApi } from 'core';

/** Who is logged in. */
export const { USERID: userId = '', USERNAME: userName = '', DEPARTID: depotId = '', USERTYPE: userType } = VekApi.getLoginUser();
