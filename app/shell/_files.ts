// Whole folders on the phone.
import { VekApi } from 'core';
import type { Outcome } from '../../device/contract';

const { files } = device;
export type Failure = Extract<Outcome, { ok: false }>;

export const isFolder = (path: string): boolean => files.kind(path) === 'folder';

/** The paths of all files and folders directly in a folder. */
function list(folder: string): string[] {
  const found = files.list(folder);
  if (!found) VekApi.fire('log', [`readDir error:${folder}`]);
  return found ?? [];
}

/** The paths of all files in a folder and its subfolders, relative to the folder. */
export function getFiles(folder: string, below = ''): string[] {
  const names = list(folder + below).map((entry) => entry.slice(folder.length));
  const own = names.filter((name) => !name.slice(below.length).startsWith('.'));
  return own.flatMap((name) => (isFolder(folder + name) ? getFiles(folder, `${name}/`) : name));
}

/** Copies the files of a folder into another, several at a time. Returns the first failure. */
export async function doCopyFiles(from: string, to: string, progress: (percent: number) => void): Promise<Failure | undefined> {
  const all = getFiles(from);
  let next = 0;
  let done = 0;
  let failure: Failure | undefined;
  const work = async () => {
    while (next < all.length && !failure) {
      const file = all[next++];
      const outcome = await files.copy(from + file, to + file);
      if (!outcome.ok) failure ??= outcome;
      progress(Math.floor((++done * 100) / all.length));
    }
  };
  await Promise.all(Array.from({ length: 8 }, work));
  return failure;
}

/** Removes all files and folders directly in a folder, except one. With an `ending` only those whose names end so. */
export async function removeOthers(folder: string, kept: string, ending = ''): Promise<void> {
  const others = list(folder).filter((entry) => entry !== kept && entry.endsWith(ending));
  for (const other of others) await files.remove(other);
}
