import { Brel, type RequestResult } from 'core';
import { request } from 'kit';

const gateway = 'MiraBrelService.PlatformService';

type Judge = (result: RequestResult) => { state: '0'; error: string } | undefined;

/** Asks the outside platform of edition tkw, which wants every call logged. `judge` may call an answer a failure. */
export async function askPlatform(params: Record<string, any>, judge?: Judge): Promise<RequestResult> {
  const req_data = JSON.stringify(params);
  const result = await request(gateway, params);
  void Brel.common.addRequestLogService({
    service_code: gateway,
    service_sub_code: params.action,
    state: result.success ? '1' : '0',
    error: result.msg,
    req_data,
    ...judge?.(result),
  });
  return result;
}
