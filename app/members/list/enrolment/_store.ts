/*
 * Gives the calls of the enrolment form the id of the logged-in user's store, and the path and
 * `v1` wrapping that the archive service takes.
 */
import { VekApi, type RequestResult } from 'core';
import { request } from 'kit';

const storeId = () => VekApi.getLoginUser().DEPARTID;

/** Services have two names for the user's store. */
export const asDepot = () => ({ depot_id: storeId() });
export const asDepartment = () => ({ department_id: storeId() });

export const archives = 'miraBillsVipService.vip.archives';
export const askArchives = (method: string, v1: object): Promise<RequestResult> => request(`${archives}.${method}`, { v1 });
