import type { Rectangle, Stop } from '../../../device/contract';
import { contentOf, isPage, sendEvent, stamp, thisPage } from './events';
import { rememberFocus } from './keyboard';
import { loader } from './loader';
import { type PopUpPage, showFrame, showWindow } from './windows';

export interface Question extends PopUpPage, Rectangle {
  /** Opens the page in a window of its own. Otherwise it is a frame over this window, which it covers unless told otherwise. */
  inWindow?: boolean;
  /**
   * The name of the event that carries the answer. Set it for a page that answers by a fixed name; other pages get a
   * name as the parameter `eventName`.
   */
  eventName?: string;
}

/** How long an answer is still awaited after the page has closed: the answer may arrive a moment later. */
const graceMilliseconds = 100;

/**
 * Opens a page that asks the user something, and waits for its answer; undefined if the page closes without one.
 *
 *     const member = await ask({ url: 'html/members/choose', params: { store } });
 *
 * With `onAnswer` the page may answer several times. Each answer goes to `onAnswer`, and the promise settles when the
 * page closes.
 */
export function ask<T = any>(question: Question, onAnswer?: (answer: T) => void): Promise<T | undefined> {
  const { inWindow, eventName: fixedName, ...page } = question;
  const name = page.name || page.url;
  const eventName: string = fixedName ?? page.params?.eventName ?? `${name}_${stamp()}`;
  if (!globalThis.device || !page.url) return Promise.resolve(undefined);
  const takeKeyboardBack = rememberFocus();
  const workGoesOn = loader.giveWay();
  return new Promise((resolve) => {
    const end = (answer?: T) => {
      stop();
      workGoesOn();
      resolve(answer);
    };
    const stop: Stop = device.events.on(eventName, (extra) => {
      const { data, target } = contentOf(extra);
      if (!isFrom(inWindow, name, data, target)) return;
      if (onAnswer) onAnswer(data);
      else end(data ?? null);
    });
    const params = { ...page.params, eventName };
    const onClosed = () =>
      void setTimeout(() => {
        end();
        takeKeyboardBack();
      }, graceMilliseconds);
    if (inWindow) showWindow({ ...page, name, params, onClosed });
    else showFrame({ x: 0, y: 0, w: 'auto', h: 'auto', ...page, name, params, onClosed });
  });
}

type Target = ReturnType<typeof contentOf>['target'];

/**
 * Whether an answer comes from this pop-up. Several pages may answer by the same name, so the answer's target, which is
 * the pop-up or its opener, tells them apart.
 */
function isFrom(inWindow: boolean | undefined, name: string, data: any, target: Target): boolean {
  const { wName, fName } = thisPage();
  if (target?.wName) {
    return isPage(target, wName, fName) || (inWindow ? target.wName === name : isPage(target, wName, name));
  }
  return inWindow || typeof data?.frameName !== 'string' || data.frameName === name;
}

/** Called by the page that `ask` has opened: sends its answer. */
export function answer(data: unknown): void {
  const { wName, fName } = thisPage();
  const eventName = globalThis.device?.page.params.eventName;
  if (eventName) sendEvent(eventName, data, wName, fName);
}

/** Also passes the answer to a callback, which isn't called without an answer. */
export async function tell<T>(asked: Promise<T | undefined>, callback?: (answer: T) => unknown): Promise<T | undefined> {
  const given = await asked;
  if (given !== undefined && typeof callback === 'function') callback(given);
  return given;
}
