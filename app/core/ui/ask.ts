import type { Rectangle, Stop } from '../../../device/contract';
import { contentOf, isPage, sendEvent, stamp, thisPage } from './events';
import { rememberFocus } from './keyboard';
import { loader } from './loader';
import { type PopUpPage, showFrame, showWindow } from './windows';

export interface Question extends PopUpPage, Rectangle {
  /** Opens a window of its own. Otherwise the pop-up is a frame over this window, all of it unless told otherwise. */
  inWindow?: boolean;
  /** Name of the answer. A page that answers on a fixed name needs it; others get one as the parameter `eventName`. */
  eventName?: string;
}

/** The answer may still be on its way when the pop-up has gone. */
const grace = 100;

/**
 * Opens a page that asks the person something and waits for its answer: undefined when the page closed without one.
 *
 *     const member = await ask({ url: 'html/members/choose', params: { store } });
 *
 * With `onAnswer` the page may answer several times. Each answer goes there, and the waiting ends with the page.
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
      }, grace);
    if (inWindow) showWindow({ ...page, name, params, onClosed });
    else showFrame({ x: 0, y: 0, w: 'auto', h: 'auto', ...page, name, params, onClosed });
  });
}

type Target = ReturnType<typeof contentOf>['target'];

/** Pages that answer on the same name are told apart by the pop-up, or the opener, that the answer says it is for. */
function isFrom(inWindow: boolean | undefined, name: string, data: any, target: Target): boolean {
  const { wName, fName } = thisPage();
  if (target?.wName) {
    return isPage(target, wName, fName) || (inWindow ? target.wName === name : isPage(target, wName, name));
  }
  return inWindow || typeof data?.frameName !== 'string' || data.frameName === name;
}

/** The other side: answers the page that asked. */
export function answer(data: unknown): void {
  const { wName, fName } = thisPage();
  const eventName = globalThis.device?.page.params.eventName;
  if (eventName) sendEvent(eventName, data, wName, fName);
}

/** Hands an answer to a callback too; without an answer it is never called. */
export async function tell<T>(asked: Promise<T | undefined>, callback?: (answer: T) => unknown): Promise<T | undefined> {
  const given = await asked;
  if (given !== undefined && typeof callback === 'function') callback(given);
  return given;
}
