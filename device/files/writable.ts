import { Database } from '../storage/database';
import { edition } from '../app/edition';
import type { Root } from './paths';
import { warnOnce } from '../screen/toast';
import { Tree } from './tree';

/**
 * The content of a file. Texts are kept as text, so that they can be read without waiting; everything else stays in the
 * browser's storage.
 */
export type Content = string | Blob;
interface Kept {
  content: Content;
  time: number;
}

const database = new Database(edition);
const files = new Map<string, Kept>();

/** All files that the app has written. Each path begins with the name of its root. */
export const written = new Tree();

/** Reads the stored files. Called again when another tab of the browser may have changed them. */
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

/**
 * `fatal` makes this fail for files that are no text. The byte order mark at the start of some texts is kept, as it is
 * part of the file.
 */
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
 * Writes files, and removes those whose content is null, all in one step. If the browser can't store a file, it stays
 * in memory until the app closes. That is enough for a photo that is about to be uploaded.
 */
export async function put(changes: Changes): Promise<void> {
  const entries = entriesOf(changes);
  remember(entries);
  await database.put('files', entries).catch(warnOnce);
}

/** Writes files that must survive a restart. If the browser can't store them, nothing changes and the answer is false. */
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

/** Removes cached files that were written before this time. */
export async function dropCache(before: number): Promise<void> {
  const old = [...files].filter(([path, kept]) => path.startsWith('cache/') && kept.time < before);
  if (old.length) await put(old.map(([path]) => [path, null]));
}

const shown = new Map<string, string>();

/** An address for picture and video elements, valid until the file changes. */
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
 * Starts the service worker that serves written files as pages. It serves only one root, so that packaged pages load
 * without it. False when the worker can't run.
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
