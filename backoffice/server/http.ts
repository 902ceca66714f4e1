/*
 * Reads the parameters of requests and writes the answers. `readParams` collects the whole body,
 * takes it as a multipart form, as JSON or as a plain form, and lays its fields over those of the
 * address.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { parse } from 'qs';
import type { Upload } from './service';

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part as Buffer);
  // The parts are joined as bytes, because a character of several bytes may be split between two
  // parts.
  return Buffer.concat(parts);
}

/** The parameters of a request, from its address and its body, in whichever format the body is. */
export async function readParams(
  request: IncomingMessage,
  address: URL,
): Promise<{ params: Record<string, any>; files: Upload[]; isJson: boolean }> {
  const params: Record<string, any> = Object.fromEntries(address.searchParams);
  const type = request.headers['content-type'] ?? '';
  const body = await readBody(request);
  if (type.startsWith('multipart/form-data')) {
    const files: Upload[] = [];
    // `Response` does the parsing and needs the content type as it was sent, since that holds the
    // boundary between the parts.
    for (const [field, value] of await new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData()) {
      if (typeof value === 'string') params[field] = value;
      else files.push({ field, name: value.name, type: value.type, content: Buffer.from(await value.arrayBuffer()) });
    }
    return { params, files, isJson: false };
  }
  const text = body.toString('utf8');
  // Some calls send JSON with the content type of a form.
  const isJson = /^\s*\{/.test(text);
  const fields = isJson ? JSON.parse(text) : parse(text, { depth: 10, arrayLimit: 1000, parameterLimit: 10000 });
  return { params: { ...params, ...fields }, files: [], isJson };
}

export function send(response: ServerResponse, type: string, body: string | Buffer, headers: Record<string, string> = {}): void {
  // `headers` comes last, so a caller can replace the two default headers.
  response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-store', ...headers }).end(body);
}

export const sendJson = (response: ServerResponse, body: unknown) =>
  send(response, 'application/json; charset=utf-8', JSON.stringify(body));
