import { enter, queue, send } from './register';
import type { RequestData, RequestTask } from './transport';
import type { RequestResult } from './types';

export { doneTask, isAutoRequest, isDoneAllTask, setAutoRequest, startRequest } from './register';

/** An address, or a record with the address and options for sending. Options in the request's own data take precedence. */
type Address = string | { url: string; contentType?: string; charset?: string; timeout?: number; isAsync?: boolean };

type Beginning = [
  url: Address,
  data?: RequestData | null,
  success?: RequestTask['success'],
  error?: RequestTask['error'],
  complete?: RequestTask['complete'],
  dataType?: string,
];
type End = [header?: RequestTask['header'], beforeparseResult?: RequestTask['beforeparseResult']];
type Request = [...Beginning, requestType?: string, ...End];

function taskOf(
  ...[address, data, success, error, complete, dataType, requestType, header, beforeparseResult]: Request
): RequestTask {
  const { url, ...options } = typeof address === 'string' ? { url: address } : address;
  return { url, options, data: data ?? {}, success, error, complete, dataType, requestType, header, beforeparseResult };
}

const sender =
  (requestType: 'POST' | 'GET') =>
  (...[url, data, success, error, complete, dataType, ...end]: [...Beginning, ...End]): Promise<RequestResult> =>
    queue(taskOf(url, data, success, error, complete, dataType, requestType, ...end));

/** Posts to any address. With "json" as `dataType` the answer is read as a reply of the server, otherwise it is a text. */
export const post = sender('POST');

/** As `post`, with the fields in the address. */
export const get = sender('GET');

/** Sends at once. The page's loading overlay doesn't wait for the answer. */
export const ajax = (...request: Request): Promise<RequestResult> => send(taskOf(...request));

/** Adds a request to the page's register; `startRequest` sends it. */
export const addRequestTask = (...request: Request): RequestTask => enter(taskOf(...request));
