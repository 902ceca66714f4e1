/*
 * Keeps named secrets encrypted in the database. Reading and writing share one AES-GCM key, which
 * is loaded or made at first use and then held in memory. Failures don't reach the caller as
 * errors.
 */
import type { Secrets } from '../contract';
import { Database } from './database';
import { edition } from '../app/edition';

interface Sealed {
  /**
   * The random start value of the encryption, stored unencrypted because decryption needs the same
   * one.
   */
  seed: Uint8Array<ArrayBuffer>;
  text: ArrayBuffer;
}

const database = new Database(edition);
let key: Promise<CryptoKey> | undefined;

/**
 * The key that encrypts the secrets, made once for each installation. Scripts can't read the key itself, so a copy of
 * the database can't be decrypted elsewhere.
 */
function theKey(): Promise<CryptoKey> {
  key ??= (async () => {
    const kept = await database.get<CryptoKey>('keys', 'secrets');
    if (kept) return kept;
    const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt']);
    // Stored before anyone uses it: a secret encrypted with an unsaved key would be unreadable
    // after a restart.
    await database.put('keys', [['secrets', made]]);
    return made;
  })();
  // Forgets a failed attempt so that the next call tries again. Callers of this attempt still get
  // the error.
  key.catch(() => (key = undefined));
  return key;
}

export const secrets: Secrets = {
  async get(name) {
    try {
      const sealed = await database.get<Sealed>('secrets', name);
      if (!sealed) return null;
      const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.seed }, await theKey(), sealed.text);
      return new TextDecoder().decode(text);
    } catch {
      // Data that was altered or belongs to another key fails to decrypt and looks like a missing
      // secret.
      return null;
    }
  },
  async set(name, secret) {
    try {
      // AES-GCM must not use a start value twice with the same key, so each write makes a new one.
      const seed = crypto.getRandomValues(new Uint8Array(12));
      const text = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: seed }, await theKey(), new TextEncoder().encode(secret));
      await database.put('secrets', [[name, { seed, text }]]);
      return { ok: true };
    } catch {
      return { ok: false, error: '这个浏览器不能安全地保存密码' };
    }
  },
  async remove(name) {
    await database.put('secrets', [[name, undefined]]).catch(() => undefined);
  },
};
