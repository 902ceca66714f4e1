import { enter, queue, send } from './register';
import type { RequestData, RequestTask } from './transport';
import type { RequestResult } from './types';

export { doneTask, isAutoRequest, isDoneAllTask, setAutoRequest, startRequest } from './register';

/** An address, or a record that has it beside what steers the sending. What the request's own data says goes first. */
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

/** Posts to any address. With "json" as `dataType` the answer is read as a reply of the server, else it is a text. */
export const post = sender('POST');

/** As `post`, with the fields in the address. */
export const get = sender('GET');

/** Sends at once, without holding up the page's loading overlay. */
export const ajax = (...request: Request): Promise<RequestResult> => send(taskOf(...request));

/** Enters a request into the page's register; `startRequest` sends it. */
export const addRequestTask = (...request: Request): RequestTask => enter(taskOf(...request));
