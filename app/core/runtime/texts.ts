import { getFloatValue } from './numbers';
import { choice } from './patterns';

const characters = 'abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789';

/** A random text of letters and digits, or of digits only. */
export function getRandom(length: unknown, digitsOnly?: boolean | string | number): string {
  const pool = choice(digitsOnly) === '1' ? characters.slice(-10) : characters;
  const count = Math.max(0, getFloatValue(length, 0));
  return Array.from({ length: count }, () => pool[Math.floor(Math.random() * pool.length)]).join('');
}

/** The length of a text, with Chinese characters counted as two; -1 when the value is no text. */
export function getStringByteLen(text: unknown): number {
  if (typeof text !== 'string') return -1;
  let length = text.length;
  for (let index = 0; index < text.length; index++) if (text.charCodeAt(index) > 127 || text[index] === '^') length++;
  return length;
}

/** The length of a text in Chinese characters, with others counted as half; -1 when the value is no text. */
export const getStringNum = (text: unknown): number => (typeof text === 'string' ? getStringByteLen(text) / 2 : -1);

/** Writes emoji and other characters that old databases refuse in the form "\ud83d\ude00". */
export const emojiToUnicode = (text: string): string =>
  text &&
  text.replace(/[\u{10000}-\u{10FFFF}]/gu, (character) =>
    [0, 1].map((half) => `\\u${character.charCodeAt(half).toString(16)}`).join(''),
  );

/** Decodes percent escapes. A text with a damaged escape comes back unchanged. */
export function unicodeToEmoji(text: string): string {
  try {
    return text && decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Writes characters as escapes: "Ab中" gives "ab\u4e2d". */
export const toUnicode = (text: string): string => text && escape(text).toLowerCase().replaceAll('%', '\\');

/** Reverses `toUnicode`, except for the letter case. */
export const toUTF8 = (text: string): string => text && unescape(text.replaceAll('\\', '%'));

export const trimAll = (text: string): string => text.replace(/\s/g, '');

/** Removes underlines: "user_name" gives "userName" with true, "username" with false. */
export const trimUnderLine = (text: string, upper?: boolean): string =>
  text.replace(/_+([^_])/g, (_, next: string) =>
    upper === true ? next.toUpperCase() : upper === false ? next.toLowerCase() : next,
  );
