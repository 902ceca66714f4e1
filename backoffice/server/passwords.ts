import { createHmac, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';

/** What is stored of a password: a salt, and a digest from which the password can't be worked out. */
export function hashPassword(password: string, salt = randomBytes(8).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32, { N: 1024 }).toString('hex')}`;
}

export function isPassword(password: string, hash: string): boolean {
  const salt = hash.split(':')[0]!;
  return hash !== '' && timingSafeEqual(Buffer.from(hashPassword(password, salt)), Buffer.from(hash));
}

export const sign = (text: string, key: string) => createHmac('sha256', key).update(text).digest('hex').slice(0, 32);
