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

/** A message that nobody in the app hears becomes a notification, so that it reaches the person in any case. */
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
    // The browser goes on trying by itself when the connection breaks.
    opened.onerror = () => resolve(false);
  });
}

/** Listens again as registered before the phone was last switched off. */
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
