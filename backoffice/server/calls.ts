import { unwrap } from './ask';

const without = (record: Record<string, any>, ...names: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));

/** A call of the app, whatever the form in which it came. */
export interface Call {
  /** Service name, micro-service path, legacy code or endpoint. */
  name: string;
  params: Record<string, any>;
  /** How an answer and a failure travel back. */
  answer(data: unknown): object;
  fail(message: string, data?: unknown): object;
}

const plainForm = {
  answer: (data: unknown) => ({ success: true, data: data ?? null }),
  fail: (msg: string, data?: unknown) => ({ success: false, msg, ...(data === undefined ? {} : { data }) }),
};

const legacyForm = {
  answer: (obj: unknown) => ({ status: 1, msg: '', obj }),
  fail: (msg: string, obj?: unknown) => ({ status: 0, msg, obj }),
};

/** Reads a request to `/mobile/` + `endpoint`; `method` is the service name in its address, if there is one. */
export function readCall(endpoint: string, method: string | null, sent: Record<string, any>): Call {
  if (endpoint === 'api') {
    // A service may have a parameter of the same name.
    const params = sent.method === method ? without(sent, 'method') : sent;
    return { name: method ?? '', params: unwrap(params), ...plainForm };
  }
  if (endpoint === 'Method' || endpoint === 'Microservice') {
    const params = without(sent, 'method_id', 'content_type', 'method_type', 'contentType');
    return { name: String(sent.method_id ?? ''), params: unwrap(params), ...(endpoint === 'Method' ? legacyForm : plainForm) };
  }
  return { name: endpoint, params: unwrap(sent), ...(endpoint === 'UploadFile' ? legacyForm : plainForm) };
}
