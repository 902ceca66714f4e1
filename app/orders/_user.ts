/*
 * Reads the logged-in user's ids anew at each call, as strings.
 */
import { VekApi } from 'core';

export const ownId = (): string => String(VekApi.getLoginUser().USERID ?? '');
export const ownStore = (): string => String(VekApi.getLoginUser().DEPARTID ?? '');
