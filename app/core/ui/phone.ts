import type { Stop } from '../../../device/contract';
import { addEventCallback, sendEvent } from './events';
import { showToast } from './toast';

/** Tells all pages that a number is being dialled: a call that was never taken must not get the length of this one. */
const dialling = '__dialling__';

let giveUp: Stop | undefined;

/**
 * Calls a number. The callback, and the promise, get the milliseconds until hanging up. Without a call the callback isn't
 * told, and the promise ends in undefined at the next dialling at the latest.
 */
export function openPhone(number: string, callback?: (milliseconds: number) => void): Promise<number | undefined> {
  if (!number || !globalThis.device) return Promise.resolve(undefined);
  giveUp?.();
  return new Promise((resolve) => {
    const time = Date.now();
    let start = 0;
    let isIncoming = false;
    const end = (length?: number) => {
      for (const stop of stops) stop();
      resolve(length);
      if (length !== undefined) callback?.(length);
    };
    const stops = [
      addEventCallback(dialling, (other) => other > time && end()),
      device.phone.onCall((state) => {
        if (state === 'ringing') isIncoming = true;
        if (state === 'active' && !isIncoming) start = Date.now();
        if (state !== 'ended') return;
        isIncoming = false;
        if (start) end(Date.now() - start);
      }),
    ];
    giveUp = end;
    sendEvent(dialling, time);
    void device.phone.call(number).then((outcome) => {
      if (outcome.ok) return;
      end();
      void showToast(outcome.error);
    });
  });
}
