import type { Stop } from '../../../device/contract';
import { showToast } from './toast';

let stop: Stop | undefined;

/**
 * Calls a number. The callback, and the promise, get the milliseconds from dialling to hanging up; neither ends when
 * no call was made.
 */
export function openPhone(number: string, callback?: (milliseconds: number) => void): Promise<number> {
  return new Promise((resolve) => {
    if (!number || !globalThis.device) return;
    let start = 0;
    let isIncoming = false;
    // A call that was never made must not take the length of this one.
    stop?.();
    stop = device.phone.onCall((state) => {
      if (state === 'ringing') isIncoming = true;
      if (state === 'active' && !isIncoming) start = Date.now();
      if (state !== 'ended') return;
      isIncoming = false;
      if (!start) return;
      stop?.();
      const length = Date.now() - start;
      resolve(length);
      callback?.(length);
    });
    void device.phone.call(number).then((outcome) => {
      if (outcome.ok) return;
      stop?.();
      void showToast(outcome.error);
    });
  });
}
