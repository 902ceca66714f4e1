import { sessionEnded } from '../runtime/forms';
import { isNetworkFailure } from '../runtime/transport';
import type { RequestResult } from '../runtime/types';
import { Vek } from '../runtime/Vek';
import { isTouched } from './taps';

const places = ['top', 'middle', 'bottom'] as const;
type Place = (typeof places)[number];
type Callback = () => void;

/** Whether the page itself shows the failure. Its words may differ, but it always offers to try again. */
const saysFailure = (msg: string) => [msg, '重试'].some((words) => document.body.innerText.includes(words));

/** Without a network all requests of a page's start fail at once. If the page shows the failure itself, no toast is needed. */
function tellOnce(msg: string, show: Callback): void {
  // In this case the main window already asks the user to log in again.
  if (msg.includes(sessionEnded)) return;
  if (isTouched || !isNetworkFailure(msg)) show();
  else setTimeout(() => saysFailure(msg) || show(), 1500);
}

export function showToast(
  msg: string,
  callback?: Callback | null,
  time?: number | string,
  location?: Place,
  global?: boolean,
): Promise<void>;
export function showToast(msg: string, time: number, location?: Place): Promise<void>;
export function showToast(msg: string, location: Place): Promise<void>;
/**
 * Shows a short message, by default for three seconds in the middle of the screen. The callback and the promise wait
 * until the message has disappeared. A message that isn't a text shows nothing.
 */
export function showToast(msg: unknown, ...rest: unknown[]): Promise<void> {
  if (typeof msg !== 'string') return Promise.resolve();
  const callback = rest.find((value) => typeof value === 'function') as Callback | undefined;
  const time = rest.find((value) => Vek.isNumber(value));
  const at = places.find((place) => rest.includes(place)) ?? 'middle';
  const duration = time === undefined ? 3000 : Math.trunc(Number(time));
  tellOnce(msg, () => globalThis.device?.dialogs.toast({ text: msg, duration, at, global: rest[3] === true }));
  return new Promise((resolve) => {
    setTimeout(() => {
      resolve();
      callback?.();
    }, duration);
  });
}

/**
 * The reason why a change wasn't made, or else `failure`. A change without an answer must not be called failed, as it
 * may have been made.
 */
export const reasonOf = ({ msg, unanswered }: Partial<RequestResult>, failure: string): string =>
  unanswered === true ? '没有收到答复，可能已经成功' : msg || failure;

export const tellFailure = (result: Partial<RequestResult>, failure: string): Promise<void> =>
  showToast(reasonOf(result, failure));
