import { $, type LegacyResult, type RequestResult, VekApi } from 'core';

export type Params = Record<string, any>;

/**
 * A service's name, which tells how it is called: "mira-service-…" by `microservice`, "miraBills…" and their kin by
 * `invokeV3Java`, a code of four characters by `invokeOld`, all others by `invoke`. Or a function that asks in its own way.
 */
export type Service = string | ((params: Params) => Promise<RequestResult | LegacyResult>);

function call(service: Service, params: Params): Promise<RequestResult | LegacyResult> {
  if (typeof service !== 'string') return service(params);
  if (service.startsWith('mira-service-')) return VekApi.microservice(service, params);
  if (/^mira[A-Z]/.test(service)) return VekApi.invokeV3Java(service, params);
  if (!/^B\w{3}$/.test(service)) return VekApi.invoke(service, params);
  // The old form's own result doesn't tell a refusal from silence.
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

/** Asks a service, in whatever form. Only what the server has really answered is a success here: an empty reply is none. */
export async function request<T = any>(service: Service, params: Params = {}): Promise<RequestResult<T>> {
  const answer = await call(service, params);
  const result = 'success' in answer ? answer : fromLegacy(answer);
  const msg = result.error || result.msg;
  return { ...result, success: result.success && !result.unanswered, msg: typeof msg === 'string' ? msg : '' };
}

/** A service whose failure has these words where the server gives no reason. */
export const worded =
  (service: Service, failure: string) =>
  async (params: Params): Promise<RequestResult> => {
    const result = await request(service, params);
    return result.success ? result : { ...result, msg: result.msg || failure };
  };

/** Tries again whatever stands on the page as failed. A connection that is back is back for all of it. */
export const retryAll = (): void => void $('.retry').each((_, button) => void $(button).triggerHandler('retry'));

/** Says why something could not be loaded, with a button that tries it again, and all else that failed. */
export const failureBlock = (className: string, { msg }: Pick<RequestResult, 'msg'>, retry: () => unknown): JQuery =>
  $('<div>')
    .addClass(className)
    .text(msg || '查询数据失败')
    .append($('<button type="button" class="btn soft retry">重试</button>').on({ click: retryAll, retry: () => void retry() }));
