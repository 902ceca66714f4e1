import { type RequestResult, VekApi, VekApiUI } from 'core';
import { request } from 'kit';

export type Params = Record<string, unknown>;
/** A service as lists and records take it. */
export type Asking = (params: Params) => Promise<RequestResult>;

export const ownStore = (): string => VekApi.getLoginUser().DEPARTID ?? '';

/** The service, with these words for a failure for which the server gives no reason. */
export const orSaying =
  (service: string | Asking, failed: string): Asking =>
  async (params) => {
    const result = await request(service, params);
    return result.success ? result : { ...result, msg: result.msg || failed };
  };

/** The service, asked at once and without keeping the loading overlay up. */
export const outsideQueue =
  (service: string): Asking =>
  (params) =>
    VekApi.invoke(service, params, null, false);

/** The choices that the server offers; undefined after a failure, which is shown. */
export async function askChoices(service: string, params: Params, failed = '获取查询条件失败'): Promise<unknown> {
  const { success, msg, data } = await request(service, params);
  if (!success) void VekApiUI.showToast(msg || failed);
  return success ? (data ?? '') : undefined;
}
