// The page's requests that have not ended. The register doesn't order or delay them; it tells the loading overlay when
// none is left.
import { api } from './api';
import { answer } from './callbacks';
import { fire } from './events';
import { transmit, type RequestTask } from './transport';
import type { RequestResult } from './types';

/** Sends a request at once, without adding it to the register. Never rejects. */
export async function send(task: RequestTask): Promise<RequestResult> {
  const first = await transmit(task);
  const change = await task.again?.(first.result);
  const { result, raw } = change ? await transmit({ ...task, ...change }) : first;
  if (raw) answer(task.success, result, raw);
  else answer(task.error, result);
  doneTask(task.taskid);
  answer(task.complete, result);
  return result;
}

export function enter(task: RequestTask): RequestTask {
  api.requestTask.push(task);
  return (api.requesting = task);
}

/** Adds a request to the register and sends it, unless the page holds its requests back. */
export const queue = (request: RequestTask): Promise<RequestResult> =>
  new Promise((resolve) => {
    const task = enter({
      ...request,
      complete(result) {
        answer(request.complete, result);
        resolve(result);
      },
    });
    if (api.autoRequest) startRequest(task);
  });

/** Sends one request of the register, or all that wait in it, and tells the page with "TaskBegun". No request is sent twice. */
export function startRequest(task?: RequestTask): void {
  for (const waiting of (task ? [task] : api.requestTask).filter(({ taskid }) => taskid === undefined)) {
    waiting.taskid = Date.now();
    fire('TaskBegun');
    void send((api.requesting = waiting));
  }
}

/** Removes a request from the register, and tells the page with "AllTaskDoned" when none is left. */
export function doneTask(taskid?: number): void {
  const index = taskid === undefined ? -1 : api.requestTask.findIndex((task) => task.taskid === taskid);
  if (index >= 0) api.requestTask.splice(index, 1);
  if (!isDoneAllTask()) return;
  api.requesting = null;
  fire('AllTaskDoned');
}

/** Whether all of the page's requests have ended. */
export const isDoneAllTask = (): boolean => api.requestTask.length === 0;

export const isAutoRequest = (): boolean => api.autoRequest;

/** False makes all further requests of the page wait for `startRequest`. This can't be undone. */
export function setAutoRequest(value: boolean): void {
  if (value === false) api.autoRequest = false;
}
