import { memory } from '../storage/store';

/** Codes that are held before the phone's scanner, from the side panel or a test. */
type Reader = (code: string) => void;

const readers: Reader[] = [];
let next: string | null = null;

/** Shows a code to the scanner that is open, or else to the next one that opens. */
export function hold(code: string): void {
  const reader = readers.at(-1);
  if (reader) reader(code);
  else next = code;
}

/** Reads codes until stopped. */
export function readCodes(reader: Reader): () => void {
  readers.push(reader);
  const waiting = next;
  next = null;
  if (waiting !== null) queueMicrotask(() => reader(waiting));
  return () => void readers.splice(readers.indexOf(reader), 1);
}

export const typeOf = (code: string): 'qr' | 'bar' => (/^[\w .$/+%-]{1,32}$/.test(code) ? 'bar' : 'qr');

/** The codes used last, to choose from again. */
export const recentCodes = (): string[] => JSON.parse(memory.get('codes') ?? '[]');

export function remember(code: string): void {
  memory.set('codes', JSON.stringify([code, ...recentCodes().filter((one) => one !== code)].slice(0, 6)));
}
