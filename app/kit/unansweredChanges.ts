// The phone's notes of changes that have gone out and had no answer, by which `save` asks before the same goes out again.
import { Vek, VekApi } from 'core';

const storeKey = 'unansweredChanges';
/** Milliseconds. After this time the same change counts as a new one, which nobody is asked about. */
const memory = 60 * 60 * 1000;
/** A time to the second is that of the sending: the same change has another one later. */
const sendingTime = /(\d{4}-\d\d-\d\d) \d\d:\d\d:\d\d/g;

const withoutPasswords = (name: string, value: unknown) => (/password|pwd/i.test(name) ? undefined : value);

/**
 * The note of one change. Notes outlast the page, which may be left and opened anew, and the app, which may end before the
 * answer comes. They hold a digest, and no word of what was sent.
 */
export function noteOf(...change: unknown[]) {
  const user = VekApi.getLoginUser().USERID;
  const digest = VekApi.MD5(JSON.stringify([user, ...change], withoutPasswords).replace(sendingTime, '$1'));
  const read = (): Record<string, number> => {
    const kept = Object.entries<number>(Vek.getJson(Vek.storage(storeKey)));
    return Object.fromEntries(kept.filter(([, time]) => Math.abs(Date.now() - time) < memory));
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
