import { unwrap } from './ask';

const without = (record: Record<string, any>, ...names: string[]) =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));

/** A call of the app, in the same shape for all call forms. */
export interface Call {
  /** The name of a service, the path of a micro-service, a legacy code or an endpoint. */
  name: string;
  form: string;
  /** The keys as the page gave them, without what the call form has added. */
  sent: Record<string, any>;
  /** The same keys, all on one level. */
  params: Record<string, any>;
  /** Wrap an answer and a failure as the call form expects them. */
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

/** A request to `/mobile/` + `endpoint`; `method` is the service name in its address, if there is one. */
interface Posted {
  endpoint: string;
  method: string | null;
  fields: Record<string, any>;
  isJson: boolean;
}

function identify({ endpoint, method, fields, isJson }: Posted): Pick<Call, 'name' | 'form' | 'sent'> {
  const json = isJson ? ' JSON' : '';
  if (endpoint === 'Method')
    return { name: String(fields.method_id ?? ''), form: `invokeOld${json}`, sent: without(fields, 'method_id') };
  if (endpoint === 'Microservice') {
    const form = `microservice${fields.method_type ? ` ${fields.method_type}` : ''}${json}`;
    return { name: String(fields.method_id ?? ''), form, sent: without(fields, 'method_id', 'content_type', 'method_type') };
  }
  // A service may have a parameter of its own that is called `method`.
  const { dataJson, ...beside } = fields.method === method ? without(fields, 'method') : fields;
  const name = endpoint === 'api' ? (method ?? '') : endpoint;
  if (isJson && dataJson) return { name, form: 'invokeV3Java', sent: { ...dataJson, ...beside } };
  return { name, form: `invoke${json}`, sent: dataJson ? { dataJson, ...beside } : beside };
}

export function readCall(posted: Posted): Call {
  const call = identify({ ...posted, fields: without(posted.fields, '_request_time_', 'apiAjax') });
  const isLegacy = posted.endpoint === 'Method' || posted.endpoint === 'UploadFile';
  return { ...call, params: unwrap(call.sent), ...(isLegacy ? legacyForm : plainForm) };
}
