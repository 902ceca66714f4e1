import type { Stop } from '../../../device/contract';
import { addEventCallback, sendEvent } from './events';
import { showToast } from './toast';

/**
 * Tells all pages that a number is being dialled. A page that still waits for an earlier call then gives up, as it
 * would otherwise take the length of the new call for that of its own.
 */
const dialling = '__dialling__';

let giveUp: Stop | undefined;

/**
 * Calls a number. The callback and the promise get the length of the call in milliseconds. If there was no call, the
 * callback isn't called, and the promise gives undefined at the latest when another number is dialled.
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
