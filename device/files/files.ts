/*
 * Carries out the file calls of an app on two kinds of storage: the packaged folder, which can
 * only be read, and the written files. An address is first turned into a place, and the place into
 * the key of a written file. Changes are lists of paths with their new content, where null removes
 * the file, and they end in put or putForGood. An address that can't be used or a file that isn't
 * there comes back as a failed outcome or null, so callers must look at the result.
 */
import { md5 } from '@noble/hashes/legacy.js';
import type { Files, Outcome } from '../contract';
import { packaged, packagedBlob, readPackaged } from './packaged';
import { addressOf, placeOf, webAddress, type Place } from './paths';
import { unpack } from './unzip';
import { contentFrom, contentOf, put, putForGood, shownAddress, written, type Content } from './writable';

const key = (place: Place) => (place.path ? `${place.root}/${place.path}` : place.root);
const failed = (error: string) => ({ ok: false as const, error });
const missing = (address: string) => failed(`没有找到文件：${address}`);

/**
 * Whether a file is part of the app. The app runs from these folders, so after a restart they must never contain only
 * some of the files of a change.
 */
const isProgram = (path: string) => /^fs\/(widget|patch)(\/|$)/.test(path);

/**
 * One path that belongs to the app is enough to send the whole list through putForGood, whose
 * answer decides the outcome. Other changes count as kept once put has returned.
 */
async function keep(changes: [string, Content | null][]): Promise<Outcome> {
  if (!changes.some(([path]) => isProgram(path))) await put(changes);
  else if (!(await putForGood(changes))) return { ...failed('存储空间不足'), full: true };
  return { ok: true };
}

export function kindOf(place: Place): 'file' | 'folder' | 'none' {
  if (place.root === 'widget') return packaged.kind(place.path);
  const kind = written.kind(key(place));
  // A root is a folder even before anything has been written into it.
  return kind === 'none' && !place.path ? 'folder' : kind;
}

/** The place of an address if the app may write there; null for the packaged folder and the album. */
function writable(address: string): Place | null {
  const place = placeOf(address);
  // An empty path is refused as well, since a root can't be written as a file.
  return place && place.path && (place.root === 'fs' || place.root === 'cache') ? place : null;
}

/**
 * Null stands both for an address that is no local one and for a file that isn't there. Packaged
 * files pass through contentFrom, so callers handle both storages alike.
 */
async function contentAt(address: string): Promise<Content | null> {
  const place = placeOf(address);
  if (!place) return null;
  if (place.root !== 'widget') return contentOf(key(place));
  const blob = await packagedBlob(place.path);
  return blob && contentFrom(blob);
}

/** The content of a local file, with its name; null when there is none. */
export async function fileAt(address: string): Promise<File | null> {
  const content = await contentAt(address);
  if (content === null) return null;
  const type = typeof content === 'string' ? 'text/plain' : content.type;
  return new File([content], address.split('/').pop()!, { type });
}

/** Writes a file for the phone itself, which may also write to the album. */
export const writeFile = async (address: string, blob: Blob): Promise<void> =>
  put([[key(placeOf(address)!), await contentFrom(blob)]]);

/** An address with which the browser can show a local file. Other addresses are returned unchanged. */
export function showable(address: string): string {
  const place = placeOf(address);
  if (!place) return address;
  return place.root === 'widget' ? webAddress(place) : (shownAddress(key(place)) ?? webAddress(place));
}

async function copy(from: string, to: string): Promise<Outcome> {
  const target = writable(to);
  if (!target) return failed(`不能写入：${to}`);
  const content = await contentAt(from);
  if (content === null) return missing(from);
  return keep([[key(target), content]]);
}

async function rename(from: string, to: string): Promise<Outcome> {
  const [source, target] = [writable(from), writable(to)];
  if (!source || !target) return failed(`不能改名：${from}`);
  const paths = written.below(key(source));
  if (!paths.length) return missing(from);
  // Files and folders are both refused as targets, so a renamed folder never mixes with an
  // existing one.
  if (kindOf(target) !== 'none') return failed(`已经存在：${to}`);
  // Each path keeps what follows the source: from fs/a to fs/b, fs/a/x.txt becomes fs/b/x.txt. The
  // new paths and the removals go into one list, so a change to the app isn't split.
  return keep(
    paths.flatMap(
      (path) =>
        [
          [key(target) + path.slice(key(source).length), contentOf(path)],
          [path, null],
        ] as [string, Content | null][],
    ),
  );
}

async function unzip(archive: string, folder: string): Promise<Outcome> {
  const target = placeOf(folder);
  // Unlike writable, this accepts a root itself as the folder.
  if (!target || target.root === 'widget' || target.root === 'album') return failed(`不能写入：${folder}`);
  const file = await fileAt(archive);
  if (!file) return missing(archive);
  const entries = unpack(new Uint8Array(await file.arrayBuffer()));
  // Nothing has been written so far, so a refused archive leaves no files behind.
  if (!entries) return failed('压缩包已损坏，或不安全');
  const base = key(target);
  const contents = entries.map(
    async ([path, bytes]) => [`${base}/${path}`, await contentFrom(new Blob([bytes]))] as [string, Content],
  );
  // All entries are ready before the first is kept, and they are kept as one change.
  return keep(await Promise.all(contents));
}

export const files: Files = {
  readNow(path) {
    const place = placeOf(path);
    if (!place || place.root === 'album') return null;
    if (place.root === 'widget') return readPackaged(place.path);
    const content = contentOf(key(place));
    // Content that isn't held as a string can't be read without waiting, so it gives null here,
    // while read returns its text.
    return typeof content === 'string' ? content : null;
  },
  kind(path) {
    const place = placeOf(path);
    return place ? kindOf(place) : 'none';
  },
  async read(path) {
    const content = await contentAt(path);
    if (content === null) return missing(path);
    return { ok: true, text: typeof content === 'string' ? content : await content.text() };
  },
  async write(path, content) {
    const place = writable(path);
    if (!place) return failed(`不能写入：${path}`);
    return keep([[key(place), typeof content === 'string' ? content : await contentFrom(content)]]);
  },
  list(folder) {
    const place = placeOf(folder);
    if (!place || place.root === 'album') return null;
    const names = place.root === 'widget' ? packaged.list(place.path) : written.list(key(place));
    // An empty root gives an empty list, any other folder that isn't there gives null.
    if (!names) return place.path ? null : [];
    const base = addressOf(place);
    return names.map((name) => (place.path ? `${base}/${name}` : base + name));
  },
  copy,
  rename,
  async remove(path) {
    const place = placeOf(path);
    if (!place || place.root === 'widget' || place.root === 'album') return failed(`不能删除：${path}`);
    const paths = written.below(key(place));
    // Removing what doesn't exist is a success too, just without a change.
    if (paths.length) await put(paths.map((one) => [one, null]));
    return { ok: true };
  },
  unzip,
  async md5(path) {
    const file = await fileAt(path);
    if (!file) return missing(path);
    const digest = md5(new Uint8Array(await file.arrayBuffer()));
    // Each byte takes two digits, so 10 becomes 0a and not a.
    return { ok: true, digest: [...digest].map((byte) => byte.toString(16).padStart(2, '0')).join('') };
  },
  async size(path) {
    const file = await fileAt(path);
    return file ? { ok: true, bytes: file.size } : missing(path);
  },
  async room() {
    // Where the browser gives no estimate, for example on an address without HTTPS, the room
    // counts as infinite.
    const { quota = Infinity, usage = 0 } = (await navigator.storage?.estimate()) ?? {};
    return quota - usage;
  },
  address: showable,
};
