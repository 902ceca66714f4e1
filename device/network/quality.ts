import { $ } from '../screen/dom';
import { raise } from '../windows/events';

export type Network = 'good' | 'slow' | 'lost';

/** The quality of the network that the back office simulates for this phone. The server reads it from the cookie. */
export const network = (): Network => (/\bnetwork=(slow|lost)/.exec(document.cookie)?.[1] as Network) ?? 'good';

export const connected = (): boolean => navigator.onLine && network() !== 'lost';

let before = connected();

function settle(): void {
  $('#status').classList.toggle('offline', !connected());
  if (connected() === before) return;
  before = connected();
  raise(before ? 'online' : 'offline', null);
}

export function setNetwork(to: Network): void {
  document.cookie = `network=${to}; path=/; max-age=${to === 'good' ? 0 : 86_400}; samesite=lax`;
  settle();
}

export function watchNetwork(): void {
  addEventListener('online', settle);
  addEventListener('offline', settle);
  settle();
}
