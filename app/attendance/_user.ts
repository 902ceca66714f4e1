import { VekApi } from 'core';

/** The user who is logged in. */
export const { USERID: userId = '', USERNAME: userName = '', DEPARTID: depotId = '', USERTYPE: userType } = VekApi.getLoginUser();
