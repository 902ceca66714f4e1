import type { Store } from '../contract';
import { edition } from '../app/edition';
import { warnOnce } from '../screen/toast';

/** What the browser refused to keep; it lasts until the app is closed. */
const unkept = new Map<string, string>();

/** Texts under keys that begin with a name: the app's own, and apart from them the phone's. */
function textsOf(owner: string): Store {
  const full = (key: string) => `${owner}.${edition}.${key}`;
  const drop = (key: string) => {
    unkept.delete(full(key));
    try {
      localStorage.removeItem(full(key));
    } catch {
      // Nothing was kept in a blocked store.
    }
  };
  return {
    get(key) {
      const text = unkept.get(full(key));
      if (text !== undefined) return text;
      try {
        return localStorage.getItem(full(key));
      } catch {
        return null;
      }
    },
    set(key, value) {
      // An old value must go in any case: after a restart it would pass for the new one.
      try {
        localStorage.setItem(full(key), String(value));
        unkept.delete(full(key));
        return true;
      } catch {
        drop(key);
        unkept.set(full(key), String(value));
        warnOnce();
        return false;
      }
    },
    remove: drop,
  };
}

export const store = textsOf('store');

/** What the phone remembers for itself: its number, what the app may do, what was chosen in the simulations. */
export const memory = textsOf('phone');
