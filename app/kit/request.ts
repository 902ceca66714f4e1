import { $, type LegacyResult, type RequestResult, VekApi } from 'core';

export type Params = Record<string, any>;

/**
 * A service's name decides how the service is called: "mira-service-…" by `microservice`, "miraBills…" and the like by
 * `invokeV3Java`, a code of four characters by `invokeOld`, all others by `invoke`. A function sends the request in its
 * own way.
 */
export type Service = string | ((params: Params) => Promise<RequestResult | LegacyResult>);

function call(service: Service, params: Params): Promise<RequestResult | LegacyResult> {
  if (typeof service !== 'string') return service(params);
  if (service.startsWith('mira-service-')) return VekApi.microservice(service, params);
  if (/^mira[A-Z]/.test(service)) return VekApi.invokeV3Java(service, params);
  if (!/^B\w{3}$/.test(service)) return VekApi.invoke(service, params);
  // The result that `invokeOld` returns doesn't tell a refusal from a missing answer; its callback does.
  return new Promise((done) => {
    void VekApi.invokeOld(service, params, (legacy, { unanswered, errorThrowable }) =>
      done({ ...fromLegacy(legacy), unanswered, errorThrowable }),
    );
  });
}

function fromLegacy(legacy: LegacyResult & { data?: unknown }): RequestResult {
  const { status, msg, unanswered } = legacy;
  return { success: Number(status) === 1, msg: msg ?? '', data: legacy.data ?? legacy.obj, unanswered };
}

/** Calls a service of any kind. Only a real answer of the server counts as a success: an empty reply doesn't. */
export async function request<T = any>(service: Service, params: Params = {}): Promise<RequestResult<T>> {
  const answer = await call(service, params);
  const result = 'success' in answer ? answer : fromLegacy(answer);
  const msg = result.error || result.msg;
  return { ...result, success: result.success && !result.unanswered, msg: typeof msg === 'string' ? msg : '' };
}

/** Makes a service whose failure has the words `failure` where the server gives no reason. */
export const worded =
  (service: Service, failure: string) =>
  async (params: Params): Promise<RequestResult> => {
    const result = await request(service, params);
    return result.success ? result : { ...result, msg: result.msg || failure };
  };

/** Tries everything again that has failed to load on this page: when the connection is back, all of it can load. */
export const retryAll = (): void => void $('.retry').each((_, button) => void $(button).triggerHandler('retry'));

/** Says why something could not be loaded, with a button that loads this and everything else that failed on the page. */
export const failureBlock = (className: string, { msg }: Pick<RequestResult, 'msg'>, retry: () => unknown): JQuery =>
  $('<div>')
    .addClass(className)
    .text(msg || '查询数据失败')
    .append($('<button type="button" class="btn soft retry">重试</button>').on({ click: retryAll, retry: () => void retry() }));
