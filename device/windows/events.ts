import type { DeviceEvent, Events, Json, Stop } from '../contract';
import type { Client } from './client';
import { later } from '../screen/dom';
import { pullToRefresh, watchEnd } from './gestures';
import type { View } from './view';

interface Entry {
  /** The page that listens; null for the phone's own listeners. */
  client: Client | null;
  listener: (extra: any) => void;
}

const entries = new Map<string, Set<Entry>>();

export function listen(name: string, client: Client | null, listener: Entry['listener']): Stop {
  const entry = { client, listener };
  if (!entries.has(name)) entries.set(name, new Set());
  entries.get(name)!.add(entry);
  if (client && held.has(name)) {
    const extra = held.get(name);
    held.delete(name);
    send(name, extra);
  }
  const stop = () => void entries.get(name)?.delete(entry);
  return client ? client.onEnd(stop) : stop;
}

/**
 * Sends an event. `extra` is passed as text, so that each listener gets its own copy, and no page keeps data of a
 * closed one in memory.
 */
function deliver(name: string, extra: Json, concerned: (client: Client | null) => boolean): void {
  const text = JSON.stringify(extra) as string | undefined;
  later(() => {
    for (const { client, listener } of Array.from(entries.get(name) ?? [])) {
      if (!concerned(client)) continue;
      if (client) client.call(listener, client.parse(text));
      else listener(text === undefined ? undefined : JSON.parse(text));
    }
  });
}

export const send = (name: string, extra?: Json): void => deliver(name, extra, () => true);

/** Events of taps that have started the app. They are kept until the first page listens for them. */
const held = new Map<string, Json>();

/** Sends an event of the device, to the given pages or to all. */
export function raise(name: DeviceEvent, views: View[] | null, extra?: Json): void {
  if ((name === 'noticeclicked' || name === 'appintent') && !entries.get(name)?.size) return void held.set(name, extra);
  deliver(name, extra, (client) => !views || (!!client && views.includes(client.view)));
}

export const hears = (name: DeviceEvent, views: View[]): boolean =>
  [...(entries.get(name) ?? [])].some(({ client }) => client?.alive && views.includes(client.view));

export function eventsFor(client: Client): Events {
  let rest = () => undefined as void;
  return {
    send,
    on(name, listener, options) {
      if (name !== 'scrolltobottom') return listen(name, client, listener);
      return client.onEnd(watchEnd(client, options?.distance ?? 0, () => client.call(listener, undefined)));
    },
    onPullToRefresh(listener, texts = {}) {
      const header = pullToRefresh(client, texts, () => client.call(listener));
      rest = header.rest;
      return client.onEnd(header.stop);
    },
    refreshed: () => rest(),
  };
}
