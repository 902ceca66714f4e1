import type { JsonRecord, Push } from '../contract';
import type { Client } from '../windows/client';
import { inFront } from '../screen/foreground';
import { memory } from '../storage/store';
import { post } from './notifications';

export interface Message {
  title: string;
  text: string;
  extra: JsonRecord;
}

const listeners = new Set<(message: Message) => void>();
let line: EventSource | null = null;

/**
 * Passes a message to the app if it is in front and listens. Otherwise the phone shows a notification, so that the user
 * gets the message in any case.
 */
export function receive(message: Message): void {
  if (inFront() && listeners.size) [...listeners].forEach((listener) => listener(message));
  else post({ ...message, extra: { params: { push: message } } }, 'appintent');
}

function connect(alias: string, tags: string[]): Promise<boolean> {
  line?.close();
  const opened = new EventSource(`/push?${new URLSearchParams({ alias, tags: tags.join(',') })}`);
  line = opened;
  opened.onmessage = ({ data }) => receive(JSON.parse(data) as Message);
  return new Promise((resolve) => {
    opened.onopen = () => resolve(true);
    // After an interruption the browser reconnects by itself.
    opened.onerror = () => resolve(false);
  });
}

/** Listens for messages again after a restart, with the last alias and tags. */
export function resumePush(): void {
  const known = memory.get('push');
  if (!known) return;
  const { alias, tags } = JSON.parse(known);
  void connect(alias, tags);
}

export const pushFor = (client: Client): Push => ({
  async register({ alias, tags }) {
    memory.set('push', JSON.stringify({ alias, tags }));
    return (await connect(alias, tags)) ? { ok: true } : { ok: false, error: '暂时连不上消息服务' };
  },
  async unregister() {
    memory.remove('push');
    line?.close();
    line = null;
  },
  onMessage(listener) {
    const heard = (message: Message) => client.call(listener, client.adopt(message));
    listeners.add(heard);
    return client.onEnd(() => void listeners.delete(heard));
  },
});
