import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** 32 lower-case hexadecimal digits. */
export const MD5 = (text: string): string => bytesToHex(md5(utf8ToBytes(text)));

/** The signature that some services want beside a request. */
export function ajaxSign(key: string): string {
  const time = Math.floor(Date.now() / 1000);
  const stamp = `noncestr=${time}&timestamp=${time}`;
  return btoa(`${stamp}&sign=${MD5(`${stamp}&key=${key}`).toUpperCase()}`);
}
