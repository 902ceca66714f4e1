import { VekApi, type RequestResult } from 'core';

const storeId = () => VekApi.getLoginUser().DEPARTID;

/** Services call the user's store by either name. */
export const asDepot = () => ({ depot_id: storeId() });
export const asDepartment = () => ({ department_id: storeId() });

export const askArchives = (method: string, v1: object, v2?: object): Promise<RequestResult> =>
  VekApi.invokeV3Java(`miraBillsVipService.vip.archives.${method}`, { v1, v2 });

/** An empty reply is no yes. */
export const isYes = ({ success, unanswered }: RequestResult): boolean => success && !unanswered;
