import type { IncomingMessage, ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import type { Backoffice } from '../../backoffice';
import { readBody, readParams } from '../../backoffice/server/http';

export type Alter = (reply: unknown, service: string) => unknown;

/** Lets the back office answer a call of any form, and changes the reply before it is sent. */
export async function handleAltered(backoffice: Backoffice, alter: Alter, request: IncomingMessage, response: ServerResponse) {
  const { url = '/', method, headers, socket } = request;
  if (method !== 'POST' || !url.startsWith('/mobile/')) return backoffice.handle(request, response);
  const body = await readBody(request);
  const again = () => Object.assign(Readable.from([body]), { url, method, headers, socket }) as IncomingMessage;
  const address = new URL(url, 'http://backoffice');
  const { params } = await readParams(again(), address);
  const service = address.searchParams.get('method') ?? params.method_id ?? address.pathname.slice('/mobile/'.length);
  const end = response.end.bind(response);
  // The response has no fixed length, so the text may become longer.
  Object.assign(response, {
    end: (reply: unknown) => end(typeof reply === 'string' ? JSON.stringify(alter(JSON.parse(reply), service)) : reply),
  });
  return backoffice.handle(again(), response);
}
