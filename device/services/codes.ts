import { memory } from '../storage/store';

/** Codes that the side panel or a test holds in front of the phone's scanner. */
type Reader = (code: string) => void;

const readers: Reader[] = [];
let next: string | null = null;

/** Shows a code to the open scanner, or else to the next one that opens. */
export function hold(code: string): void {
  const reader = readers.at(-1);
  if (reader) reader(code);
  else next = code;
}

/** Passes codes to `reader` until the returned function is called. */
export function readCodes(reader: Reader): () => void {
  readers.push(reader);
  const waiting = next;
  next = null;
  if (waiting !== null) queueMicrotask(() => reader(waiting));
  return () => void readers.splice(readers.indexOf(reader), 1);
}

export const typeOf = (code: string): 'qr' | 'bar' => (/^[\w .$/+%-]{1,32}$/.test(code) ? 'bar' : 'qr');

/** The last codes, so that the user can choose one again. */
export const recentCodes = (): string[] => JSON.parse(memory.get('codes') ?? '[]');

export function remember(code: string): void {
  memory.set('codes', JSON.stringify([code, ...recentCodes().filter((one) => one !== code)].slice(0, 6)));
}
