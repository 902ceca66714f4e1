import type { Stop } from '../../../device/contract';
import { registry } from '../runtime/page';

/** A page, by the names of its window and its frame. The frame is empty for the page that the window itself opened. */
interface PageAddress {
  wName: string;
  fName: string;
}

interface CallResult {
  status: boolean;
  data: any;
  /** The reason of a failure. */
  err: string;
}

type Listener = (data: any, target?: Partial<PageAddress>) => void;

const callEvent = '__callFunction__';
const answerEvent = '__callFuntionResult__';

/** A text that is different in every call and page, for the name of an event that carries one answer. */
export const stamp = (): string => `${Date.now()}${crypto.getRandomValues(new Uint32Array(1))[0]}`;

export const thisPage = (): PageAddress => ({
  wName: globalThis.device?.page.window ?? '',
  fName: globalThis.device?.page.frame ?? '',
});

export const isPage = (page: Partial<PageAddress> | undefined, wName?: string, fName?: string): boolean =>
  (page?.wName ?? '') === (wName ?? '') && (page?.fName ?? '') === (fName ?? '');

const listen = (name: string, listener: (extra: any) => void): Stop => globalThis.device?.events.on(name, listener) ?? (() => {});

/** The content of an event. A page may have sent it by `sendEvent`, which adds an envelope, or directly through the device. */
export function contentOf(extra: any): { data: any; target?: Partial<PageAddress> } {
  if (extra === undefined || extra === null) return { data: '', target: {} };
  const isEnvelope = typeof extra === 'object' && ('data' in extra || 'target' in extra || !Object.keys(extra).length);
  return isEnvelope ? extra : { data: extra };
}

/**
 * Sends an event to all pages that listen. With both names it is meant for one page: others that gave their own names
 * when they began to listen ignore it.
 */
export function sendEvent(ename: string, data?: unknown, wName?: string, fName?: string): void {
  const target = wName && fName ? { target: { wName, fName } } : {};
  globalThis.device?.events.send(ename, { data, ...target });
}

/**
 * Listens for an event until the returned function is called or the page closes. With both names, events that are meant
 * for another page are ignored.
 */
export function addEventCallback(ename: string, callback: Listener, wName?: string, fName?: string): Stop {
  return listen(ename, (extra) => {
    const { data, target } = contentOf(extra);
    const isForAnother = wName && fName && target?.wName && !isPage(target, wName, fName);
    if (!isForAnother) callback(data, target);
  });
}

/** Listens for an event once. */
export function oneEvent(ename: string, callback?: Listener, wName?: string, fName?: string): Promise<any> {
  return new Promise((resolve) => {
    const stop = addEventCallback(
      ename,
      (data, target) => {
        stop();
        resolve(data);
        callback?.(data, target);
      },
      wName,
      fName,
    );
  });
}

/**
 * Calls a function of another page; if `data` is a list, it holds the arguments. With `global` true the function is
 * called in every page that has started, and `callback` gets the answer of each.
 */
export function callFunction(
  wName: string,
  fName: string,
  method: string,
  data?: unknown,
  callback?: (result: CallResult) => void,
  global?: boolean,
): Promise<CallResult> {
  if (!method || typeof method !== 'string') {
    const err = '请传入方法名称！';
    void globalThis.device?.dialogs.alert({ text: err });
    return Promise.resolve({ status: false, data: '', err });
  }
  return new Promise((resolve) => {
    const id = stamp();
    const stop = listen(answerEvent, (answer) => {
      if (answer?.id !== id) return;
      if (global !== true || !callback) stop();
      resolve(answer.data);
      callback?.(answer.data);
    });
    const target = { wName: wName ?? '', fName: fName ?? '' };
    globalThis.device?.events.send(callEvent, { id, global, target, source: thisPage(), method, data });
  });
}

async function run(method: string, data: unknown): Promise<CallResult> {
  // Windows call functions that a page may have or not, so a missing one isn't reported as an error.
  if (!Object.hasOwn(registry, method)) return { status: false, data: '', err: `No function ${method}` };
  try {
    const result = await registry[method](...(Array.isArray(data) ? data : [data]));
    return { status: true, data: result, err: '' };
  } catch (error) {
    console.error(error);
    return { status: false, data: '', err: error instanceof Error ? error.message : String(error) };
  }
}

let isAnswering = false;

/** From now on other pages can call this page's functions. */
export function answerCalls(): void {
  if (isAnswering) return;
  isAnswering = true;
  listen(callEvent, async ({ id, global, target, method, data }) => {
    const { wName, fName } = thisPage();
    if (global !== true && !isPage(target, wName, fName)) return;
    const result = await run(method, data);
    globalThis.device?.events.send(answerEvent, { id, target, data: result });
  });
}
