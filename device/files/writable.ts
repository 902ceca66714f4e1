import { Database } from '../storage/database';
import { edition } from '../app/edition';
import type { Root } from './paths';
import { warnOnce } from '../screen/toast';
import { Tree } from './tree';

/** Text where the bytes are text, so that it can be read at once; all else stays where the browser keeps it. */
export type Content = string | Blob;
interface Kept {
  content: Content;
  time: number;
}

const database = new Database(edition);
const files = new Map<string, Kept>();

/** All files that may be written, each below the name of its root. */
export const written = new Tree();

/** Reads what is kept. Called again when another browser tab may have written meanwhile. */
export async function loadWritten(): Promise<void> {
  try {
    const entries = await database.entries<Kept>('files');
    for (const path of files.keys()) written.remove(path);
    files.clear();
    for (const [path, kept] of entries) {
      files.set(path, kept);
      written.add(path);
    }
  } catch {
    warnOnce();
  }
}

export const contentOf = (path: string): Content | null => files.get(path)?.content ?? null;

/** Bytes that are no text throw here; the mark at the start of some texts is part of the file. */
const decoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

export async function contentFrom(blob: Blob): Promise<Content> {
  if (/^(image|video|audio)\//.test(blob.type) && !blob.type.includes('svg')) return blob;
  try {
    return decoder.decode(await blob.arrayBuffer());
  } catch {
    return blob;
  }
}

type Changes = [path: string, content: Content | null][];
type Entries = [path: string, kept: Kept | undefined][];

const entriesOf = (changes: Changes, time = Date.now()): Entries =>
  changes.map(([path, content]) => [path, content === null ? undefined : { content, time }]);

function remember(entries: Entries): void {
  for (const [path, kept] of entries) {
    forget(path);
    if (kept) {
      files.set(path, kept);
      written.add(path);
    } else {
      files.delete(path);
      written.remove(path);
    }
  }
}

/**
 * Puts files, or removes those whose content is null: all together. What the browser refuses to keep stays in memory until
 * the app is closed, which is enough for a photo on its way to the server.
 */
export async function put(changes: Changes): Promise<void> {
  const entries = entriesOf(changes);
  remember(entries);
  await database.put('files', entries).catch(warnOnce);
}

/** For what has to outlast a restart: when the browser refuses it, nothing changes and the answer is false. */
export async function putForGood(changes: Changes): Promise<boolean> {
  const entries = entriesOf(changes);
  try {
    await database.put('files', entries);
  } catch {
    return false;
  }
  remember(entries);
  return true;
}

/** Removes what was written to the cache before that time. */
export async function dropCache(before: number): Promise<void> {
  const old = [...files].filter(([path, kept]) => path.startsWith('cache/') && kept.time < before);
  if (old.length) await put(old.map(([path]) => [path, null]));
}

const shown = new Map<string, string>();

/** An address for picture and video elements; it lasts until the file changes. */
export function shownAddress(path: string): string | null {
  const content = contentOf(path);
  if (content === null) return null;
  const known = shown.get(path);
  if (known) return known;
  const type = path.endsWith('.svg') ? 'image/svg+xml' : '';
  const address = URL.createObjectURL(typeof content === 'string' ? new Blob([content], { type }) : content);
  shown.set(path, address);
  return address;
}

function forget(path: string): void {
  const address = shown.get(path);
  if (address) URL.revokeObjectURL(address);
  shown.delete(path);
}

const workers = new Map<Root, Promise<boolean>>();

/**
 * Pages run from written files by a service worker, which serves that root alone: packaged pages never pass it. Answers
 * whether it is at work.
 */
export function workerFor(root: Root): Promise<boolean> {
  if (!workers.has(root))
    workers.set(
      root,
      startWorker(root).catch(() => false),
    );
  return workers.get(root)!;
}

async function startWorker(root: Root): Promise<boolean> {
  const registration = await navigator.serviceWorker.register('/device/worker.js', { scope: `/app/${edition}/${root}/` });
  const worker = registration.active ?? registration.waiting ?? registration.installing;
  if (!worker) return false;
  while (worker.state !== 'activated') {
    if (worker.state === 'redundant') return false;
    await new Promise((resolve) => worker.addEventListener('statechange', resolve, { once: true }));
  }
  return true;
}
