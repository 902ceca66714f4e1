/*
 * Builds the `device` object that one page of the app works with. `connect` finds the view around
 * the page's frame, registers the page there as a client, attaches key and swipe handling, and
 * then collects the topics. Topics that depend on the page are made from its client; the others
 * are the same objects for every page. Each topic passes through `hand`, so a page gets wrappers
 * and adopted values instead of the phone's own objects.
 */
import type { Device } from '../contract';
import type { Client, PageWindow } from '../windows/client';
import { app } from './lifecycle';
import { onEscape } from '../windows/back';
import { dialogsFor } from '../screen/dialogs';
import { eventsFor } from '../windows/events';
import { facts } from './facts';
import { files } from '../files/files';
import { dress } from '../windows/look';
import { onEdgeSwipe, onSidewaysSwipe } from '../windows/gestures';
import { httpFor } from '../network/http';
import { keyboardFor } from '../screen/keyboard';
import { screen } from '../screen/screen';
import { secrets } from '../storage/secrets';
import { audioFor } from '../services/audio';
import { phoneFor } from '../services/calls';
import { clipboard } from '../services/clipboard';
import { documents } from '../services/documents';
import { liveFor } from '../services/live/live';
import { location } from '../services/location';
import { media } from '../services/media';
import { notifications } from '../services/notifications';
import { permissions } from '../services/permissions';
import { pushFor } from '../services/push';
import { scannerFor } from '../services/scanner';
import { share } from '../services/share';
import { store } from '../storage/store';
import { viewOf } from '../windows/view';
import { swipeBack, windowsFor } from '../windows/windows';

const touched = matchMedia('(any-pointer: coarse)');

/**
 * Gives a page one topic of its `device`. Answers are copied, so that they belong to the page. An error of the phone
 * becomes an answer with `ok` false, so that pages don't have to catch exceptions.
 */
function hand<T extends object>(client: Client, topic: T): T {
  const handed: Record<string, unknown> = {};
  // Only own enumerable members are seen here, so a topic must be a plain object: methods on a
  // class prototype would be missing.
  for (const [name, operation] of Object.entries(topic)) {
    handed[name] =
      typeof operation !== 'function'
        ? client.adopt(operation)
        : (...values: unknown[]) => {
            // The operation is called without its topic as `this`, so topics must not rely on
            // `this`.
            const answer = operation(...values);
            if (!(answer instanceof Promise)) return client.adopt(answer);
            // The catch is attached before `client.answer`, so a rejection reaches the page as a
            // normal answer, while the error itself goes to the console.
            return client.answer(
              answer.catch((error) => {
                console.error(error);
                return { ok: false, error: '手机出错了，请重试' };
              }),
            );
          };
  }
  return handed as T;
}

/** Gives a page its `device`; undefined if the phone doesn't show the page. */
export function connect(window: PageWindow): Device | undefined {
  const view = viewOf(window.frameElement);
  if (!view) return undefined;
  const client = view.connect(window);
  window.addEventListener('keydown', onEscape);
  const group = view.window.groups.find(({ name }) => name === view.group);
  // A swipeable group uses sideways swipes to change its frame, so the edge swipe is left out
  // there. Other pages get the edge swipe only when some pointer is coarse, such as a finger.
  if (group?.swipe) onSidewaysSwipe(client, (by) => group.step(by));
  else if (touched.matches) onEdgeSwipe(client, () => swipeBack(view.window));
  dress(client);

  const page = { window: view.window.name, frame: view.name, group: view.group, params: client.parse(view.params) };
  const topics: Device = {
    page,
    facts: facts(),
    windows: windowsFor(client),
    events: eventsFor(client),
    dialogs: dialogsFor(client),
    files,
    http: httpFor(client),
    store,
    secrets,
    permissions,
    media,
    scanner: scannerFor(client),
    location,
    phone: phoneFor(client),
    clipboard,
    share,
    push: pushFor(client),
    notifications,
    screen,
    keyboard: keyboardFor(client),
    documents,
    audio: audioFor(client),
    live: liveFor(client),
    app,
  };
  return Object.fromEntries(Object.entries(topics).map(([name, topic]) => [name, hand(client, topic)])) as unknown as Device;
}
