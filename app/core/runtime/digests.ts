import { md5 } from '@noble/hashes/legacy.js';

/** The digest as 32 lower-case hexadecimal digits. */
export const MD5 = (text: string): string =>
  Array.from(md5(new TextEncoder().encode(text)), (byte) => byte.toString(16).padStart(2, '0')).join('');

/** The signature that some services require with a request. */
export function ajaxSign(key: string): string {
  const time = Math.floor(Date.now() / 1000);
  const stamp = `noncestr=${time}&timestamp=${time}`;
  return btoa(`${stamp}&sign=${MD5(`${stamp}&key=${key}`).toUpperCase()}`);
}
