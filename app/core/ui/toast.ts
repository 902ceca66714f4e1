import { sessionEnded } from '../runtime/forms';
import { isNetworkFailure } from '../runtime/transport';
import type { RequestResult } from '../runtime/types';
import { Vek } from '../runtime/Vek';
import { isTouched } from './taps';

const places = ['top', 'middle', 'bottom'] as const;
type Place = (typeof places)[number];
type Callback = () => void;

/** A page may word its failure otherwise, but it always offers another try. */
const saysFailure = (msg: string) => [msg, '重试'].some((words) => document.body.innerText.includes(words));

/** Without a network all that a page asks at its start fails together. Where the page says so in place, that is enough. */
function tellOnce(msg: string, show: Callback): void {
  // Whoever has to sign in again is asked to by the main window.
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
 * Shows a short message, for three seconds in the middle of the screen unless told otherwise. The callback, and the
 * promise, wait until it has had its time. What isn't a text shows nothing.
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
 * Why a change wasn't made, or else `failure`. Without an answer nobody may call it failed: it may have been made. Only
 * without a connection nothing has left the phone.
 */
export const reasonOf = ({ msg, unanswered }: Partial<RequestResult>, failure: string): string =>
  unanswered && device.facts.connection() !== 'none' ? '没有收到答复，可能已经成功' : msg || failure;

export const tellFailure = (result: Partial<RequestResult>, failure: string): Promise<void> =>
  showToast(reasonOf(result, failure));
