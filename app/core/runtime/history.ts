import { format } from './dates';
import { getJson, getVal, isJson } from './records';
import { isSecret, withoutSecrets } from './secrets';
import { storage } from './stores';
import type { AppConfig, RequestResult } from './types';
import { isArray, isObject } from './values';

/** One request in the history that testers see. */
interface InvokeHistoryEntry {
  win: string;
  frame: string;
  /** The page that sent the request. */
  source: string;
  times?: number;
  log_time: number;
  url: string;
  method: string;
  params: unknown;
  success: boolean;
  status?: number | string;
  msg: string;
}

interface WindowHistory {
  items: InvokeHistoryEntry[];
  winName: string;
  creat_time: string;
}

/** The last requests, oldest first: of the whole app and of each window. */
interface InvokeHistory {
  items: InvokeHistoryEntry[];
  winItems: Record<string, WindowHistory>;
  creat_time: string;
  update_time?: string;
}

const storeKey = '_invokeHistory_';
const keptCalls = 100;
const untold = [
  'UploadFile',
  'upload',
  'login',
  'com.kelo.web.service.appControl.AppControlInsertService',
  'com.kelo.service.menu.QuerySYS_MessageService',
];

/** Reads the request history. A given record is added to the history; true clears it. */
export function invokeHistory(change?: InvokeHistoryEntry | true): InvokeHistory {
  const now = format(new Date(), 'yyyy-MM-dd HH:mm:ss');
  const history: InvokeHistory = getJson(storage(storeKey));
  const winName = globalThis.device?.page.window ?? '';
  if (!isArray(history.items)) Object.assign(history, { items: [], creat_time: now });
  if (!isObject(history.winItems) || change === true) history.winItems = {};
  if (change === true) history.items = [];
  if (isObject(change)) {
    if (!isArray(history.winItems[winName]?.items)) history.winItems[winName] = { items: [], winName, creat_time: now };
    for (const record of [history, history.winItems[winName]]) record.items = [...record.items, change].slice(-keptCalls);
  }
  if (change) {
    history.update_time = now;
    storage(storeKey, JSON.stringify(history));
  }
  return history;
}

/** Adds a request that has ended to the history, in test packages only. */
export function noteRequest(config: AppConfig, url: string, method: string, params: any, result: RequestResult): void {
  if (!['1', '3'].includes(String(config.debug ?? '').trim())) return;
  if (untold.includes(method) || String(getVal(params, '_historylog_')) === '0') return;
  const { window: win = '', frame = '' } = globalThis.device?.page ?? {};
  const { status, msg } = method.toLowerCase() === 'method' && isObject(result.data) ? result.data : result;
  invokeHistory({
    win,
    frame,
    source: sourceOf(location.pathname),
    times: result.times,
    log_time: Date.now(),
    ...harmless({ url, method, params: getJson(params), success: result.success, status, msg }),
  });
}

const sourceOf = (path: string) => path.slice(path.includes('/html') ? path.indexOf('/html') + 1 : path.indexOf('widget/') + 7);

/** A copy without passwords and session keys. These are also removed from lists of keys and values, JSON texts and addresses. */
function harmless<T extends object>(record: T): T {
  return JSON.parse(
    JSON.stringify(record, (key, value) => {
      if (key === '_request_time_' || isSecret(key)) return undefined;
      if (isObject(value) && isSecret(String(value.key))) return { key: value.key };
      if (typeof value !== 'string') return value;
      return isJson(value) ? JSON.stringify(harmless(getJson(value))) : withoutSecrets(value);
    }),
  );
}
