import { send, type Complete, type ReplyHook, type RequestData } from './transport';
import type { RequestResult } from './types';

type Success = ((result: RequestResult, raw: unknown) => unknown) | null;
type Headers = Record<string, string> | null;

const sender = (requestType: 'POST' | 'GET') =>
  (
    url: string, data?: RequestData | null, success?: Success, error?: Complete, complete?: Complete,
    dataType?: string, header?: Headers, beforeparseResult?: ReplyHook,
  ): Promise<RequestResult> =>
    send({ url, data: data ?? {}, success, error, complete, dataType, requestType, header, beforeparseResult }, true);

/** Posts to any address. With "json" as `dataType` the answer is read as a reply of the server, else it is a text. */
export const post = sender('POST');

/** As `post`, with the fields in the address. */
export const get = sender('GET');

/** Sends at once, without holding up the page's loading overlay. */
export const ajax = (
  url: string, data?: RequestData | null, success?: Success, error?: Complete, complete?: Complete,
  dataType?: string, requestType?: string, header?: Headers, beforeparseResult?: ReplyHook,
): Promise<RequestResult> =>
  send({ url, data: data ?? {}, success, error, complete, dataType, requestType, header, beforeparseResult });
