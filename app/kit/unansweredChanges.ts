// Notes on the phone of changes that were sent but not answered. `save` uses them to ask before the same change is sent
// again.
import { Vek, VekApi } from 'core';
import type { Params, Service } from './request';

const storeKey = 'unansweredChanges';
/** After this time the same change counts as a new one, and `save` doesn't ask. */
const memoryMilliseconds = 60 * 60 * 1000;
/**
 * A time with seconds is the time of sending. It is left out of the digest, because it differs when the same change is
 * sent again.
 */
const sendingTime = /(\d{4}-\d\d-\d\d) \d\d:\d\d:\d\d/g;

const withoutPasswords = (name: string, value: unknown) => (/password|pwd/i.test(name) ? undefined : value);

/**
 * The note of one change. A note stays when the page is closed or the app ends before the answer comes. It holds only a
 * digest, nothing that could be read of the change.
 */
export function noteOf(service: Service, params?: Params) {
  const user = VekApi.getLoginUser().USERID;
  // A service that is a function has no name that outlasts the page, so its text takes the name's place. Services made by
  // `worded` all have the same text: only their parameters tell them apart.
  const name = typeof service === 'string' ? service : [location.pathname, String(service)];
  const digest = VekApi.MD5(JSON.stringify([user, name, params], withoutPasswords).replace(sendingTime, '$1'));
  const read = (): Record<string, number> => {
    const kept = Object.entries<number>(Vek.getJson(Vek.storage(storeKey)));
    return Object.fromEntries(kept.filter(([, time]) => Math.abs(Date.now() - time) < memoryMilliseconds));
  };
  const write = (notes: Record<string, number>) => void Vek.storage(storeKey, JSON.stringify(notes));
  return {
    exists: (): boolean => digest in read(),
    keep: () => write({ ...read(), [digest]: Date.now() }),
    drop() {
      const { [digest]: was, ...others } = read();
      if (was) write(others);
    },
  };
}
