import type { Store } from '../contract';
import { edition } from '../app/edition';
import { warnOnce } from '../screen/toast';

/** Texts that the browser could not store. They are lost when the app closes. */
const unkept = new Map<string, string>();

/** The texts of one owner: the app's are kept apart from the phone's own. */
function textsOf(owner: string): Store {
  const full = (key: string) => `${owner}.${edition}.${key}`;
  const drop = (key: string) => {
    unkept.delete(full(key));
    try {
      localStorage.removeItem(full(key));
    } catch {
      // In a blocked store there is nothing to remove.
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
      // If the new value can't be stored, the old one must be removed: after a restart it would be taken for the new one.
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

/** The phone's own data: its id, the app's permissions, and the choices in the simulations. */
export const memory = textsOf('phone');
