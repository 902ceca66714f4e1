/*
 * Sends the web requests of a page and turns each outcome into an `HttpAnswer`, so that failures
 * arrive as `ok: false` instead of a rejected promise. `request` lets `bodyOf` encode what is
 * sent, then waits for the events of an XMLHttpRequest, and `answerOf` sorts the reply by its
 * status. The requests under way are kept in a set for each client, which `cancel` and the end of
 * the client use to abort them.
 */
import type { Http, HttpAnswer, HttpRequest, JsonRecord } from '../contract';
import type { Client } from '../windows/client';
import { download } from './download';
import { fileAt } from '../files/files';

/**
 * Null and undefined become an empty text, while 0 and false stay "0" and "false".
 */
const textOf = (value: unknown) => (typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? ''));

const form = 'application/x-www-form-urlencoded';

/**
 * A ready `body` wins over values and files. As a form, `{a: 1, b: {c: 2}}` has the fields `a` =
 * `1` and `b` = `{"c":2}`.
 */
async function bodyOf({ body, values = {}, files, contentType }: HttpRequest): Promise<{ body: BodyInit | null; type?: string }> {
  if (body !== undefined) return { body, type: contentType ?? form };
  const fields = Object.entries(values as JsonRecord).map(([name, value]) => [name, textOf(value)]);
  if (!files) {
    // Takes `values` rather than `fields`, so that numbers and nested objects keep their types.
    if (contentType?.includes('json')) return { body: JSON.stringify(values), type: contentType };
    return { body: new URLSearchParams(fields).toString(), type: contentType ?? form };
  }
  const parts = new FormData();
  for (const [name, value] of fields) parts.append(name, value);
  for (const [name, paths] of Object.entries(files)) {
    // Accepts one path or a list; several files are sent under the same field name.
    for (const path of [paths].flat()) {
      const file = await fileAt(path);
      // Thrown before the request is opened, so nothing has been sent; `request` answers with code
      // 3.
      if (!file) throw new Error(`没有找到文件：${path}`);
      parts.append(name, file);
    }
  }
  // No type is returned, because the browser must set the header itself to include the boundary
  // between the parts.
  return { body: parts };
}

function headersOf(request: XMLHttpRequest): Record<string, string> {
  const lines = request.getAllResponseHeaders().trim().split('\r\n');
  return Object.fromEntries(
    lines.filter(Boolean).map((line) => {
      // Cuts at the first separator only: `x: a: b` gives the value `a: b`.
      const cut = line.indexOf(': ');
      return [line.slice(0, cut), line.slice(cut + 2)];
    }),
  );
}

/**
 * Code 2 means refused, 1 timed out, and 0 any other failure. A timeout reported by the server
 * thus has the same code as one noticed here.
 */
function answerOf(request: XMLHttpRequest): HttpAnswer {
  const { status, responseText: body } = request;
  if (status >= 200 && status < 300) return { ok: true, status, headers: headersOf(request), body };
  if (status === 401 || status === 403) return { ok: false, code: 2, status, body, error: '服务器拒绝了请求' };
  if (status === 408 || status === 504) return { ok: false, code: 1, status, body, error: '网络连接超时' };
  return { ok: false, code: 0, status, body, error: `服务器出错 (${status})` };
}

/** Makes the requests for one page, and cancels them when the page closes. */
export function httpFor(client: Client): Http {
  const running = new Set<{ tag?: string; request: XMLHttpRequest }>();
  // Aborting a request under way fires `onabort`, which settles its promise and so removes its
  // entry.
  client.onEnd(() => running.forEach(({ request }) => request.abort()));

  return {
    async request(asked) {
      const method = (asked.method ?? 'get').toUpperCase();
      const request = new XMLHttpRequest();
      const entry = { tag: asked.tag, request };
      running.add(entry);
      try {
        const { body, type } = method === 'GET' ? { body: null, type: undefined } : await bodyOf(asked);
        // A GET carries its values in the address: `/list?a=1` with `{b: 2}` becomes
        // `/list?a=1&b=2`. The content type is cleared, as a JSON type would produce JSON instead
        // of a query.
        const query = method === 'GET' && asked.values ? (await bodyOf({ ...asked, contentType: undefined })).body : '';
        request.open(method, query ? `${asked.url}${asked.url.includes('?') ? '&' : '?'}${query}` : asked.url);
        request.timeout = asked.timeout ?? 30_000;
        if (type) request.setRequestHeader('Content-Type', type);
        for (const [name, value] of Object.entries(asked.headers ?? {})) request.setRequestHeader(name, value);
        if (asked.onProgress) {
          // Reports the upload, not the answer: 50 of 200 bytes give 25. An unknown total gives 0.
          request.upload.onprogress = ({ loaded, total }) => client.call(asked.onProgress, total ? (loaded / total) * 100 : 0);
        }
        // The await matters: without it `finally` would remove the entry at once, `cancel` would
        // no longer find the request, and an error thrown by `send` would escape the catch.
        return await new Promise<HttpAnswer>((resolve) => {
          request.onload = () => resolve(answerOf(request));
          request.onerror = () => resolve({ ok: false, code: 0, error: '网络连接失败' });
          request.onabort = () => resolve({ ok: false, code: 0, error: '请求已取消' });
          request.ontimeout = () => resolve({ ok: false, code: 1, error: '网络连接超时' });
          request.send(body as XMLHttpRequestBodyInit | null);
        });
      } catch (error) {
        return { ok: false, code: 3, error: (error as Error).message };
      } finally {
        running.delete(entry);
      }
    },
    cancel(tag) {
      // Requests may share a tag, and all that carry it are aborted.
      for (const entry of running) if (entry.tag === tag) entry.request.abort();
    },
    download: (asked) => download({ ...asked, onProgress: (percent) => client.call(asked.onProgress, percent) }),
  };
}
