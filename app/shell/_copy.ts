import { Vek, VekApi, type AppConfig } from 'core';
import type { Outcome } from '../../device/contract';

const packaged = 'widget://';
const copy = 'fs://widget/';
const patches = 'fs://patch/';
const flagsKey = 'patchUpdateSetting';
const packageKey = 'patchUpdatePackage';
const roomKey = 'patchUpdateRoom';

/**
 * `havePatchUpdate`: windows open their pages from the copy. `isPatchUpdate`: the copy contains the patch that was
 * unpacked last.
 */
const noPatch = { havePatchUpdate: '0', isPatchUpdate: '0', isPatchInit: '0' };
type Flags = typeof noPatch;

type Progress = (percent: number, text: string) => void;
type Failure = Extract<Outcome, { ok: false }>;

/**
 * Bytes that must have become free before a patch is tried again that found too little space. The free space on a phone
 * always varies a little.
 */
const moreRoom = 1_000_000;

const { files } = device;
const isFolder = (path: string) => files.kind(path) === 'folder';

/** The paths of all files and folders directly in a folder. */
function list(folder: string): string[] {
  const found = files.list(folder);
  if (!found) VekApi.fire('log', [`readDir error:${folder}`]);
  return found ?? [];
}

/** The paths of all files in a folder and its subfolders, relative to the folder. */
function getFiles(folder: string, below = ''): string[] {
  const names = list(folder + below).map((entry) => entry.slice(folder.length));
  const own = names.filter((name) => !name.slice(below.length).startsWith('.'));
  return own.flatMap((name) => (isFolder(folder + name) ? getFiles(folder, `${name}/`) : name));
}

/** Copies the files of a folder into another, several at a time. Returns the first failure. */
async function doCopyFiles(from: string, to: string, progress: (percent: number) => void): Promise<Failure | undefined> {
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

async function removeOthers(folder: string, kept: string, ending = ''): Promise<void> {
  const others = list(folder).filter((entry) => entry !== kept && entry.endsWith(ending));
  for (const other of others) await files.remove(other);
}

/**
 * The packaged app can't be changed. So a patch is applied to a copy of the app, from which the app then runs. All work
 * that takes long or needs space is done outside the folders that the app uses. Files get their final names, and flags
 * are set, only after this work: the app can be killed at any time and still starts from a complete copy.
 */
export function createCopy({ packageid, version, root }: AppConfig) {
  const startPage = /^widget:\/\/(\w+\.html)$/.exec(root ?? '')?.[1];
  const folder = patches + packageid;
  const unzipped = `${folder}/widget`;
  const former = `${folder}/former`;
  const [newArchive, newFiles] = [`${folder}/new.zip`, `${folder}/new`];
  /** The files that the copy still lacks: `newChanges` while they are being copied, `changes` once they are complete. */
  const [newChanges, changes] = [`${folder}/changing`, `${folder}/changes`];
  const archiveOf = (md5: string) => `${folder}/${md5}.zip`;
  /** The digests of the archives that were downloaded since the start. If one couldn't be used, it isn't downloaded again. */
  const loadedOnce = new Set<string>();

  /** Returns the flags of this package, after making the given changes. */
  function patchUpdateSettings(changed?: Partial<Flags>): Flags {
    const kept = Vek.getJson(Vek.storage(flagsKey));
    const flags = { ...noPatch };
    for (const name of Object.keys(flags) as (keyof Flags)[])
      flags[name] = changed?.[name] ?? String(kept[`${packageid}@${name}`] ?? '0');
    const named = Object.entries(flags).map(([name, value]) => [`${packageid}@${name}`, value]);
    if (changed) Vek.storage(flagsKey, JSON.stringify(Object.fromEntries(named)));
    return flags;
  }

  const holdsStartPage = () => files.kind(copy + startPage) === 'file';
  const isInUse = () => patchUpdateSettings().havePatchUpdate === '1' && holdsStartPage();
  const isUpToDate = () => patchUpdateSettings().isPatchUpdate === '1' && holdsStartPage();

  /** Removes an archive that can't be used, and its files, to free the space. */
  async function dropNew(): Promise<void> {
    for (const path of [newArchive, newFiles]) await files.remove(path);
  }

  async function copyChanges(progress: Progress): Promise<Failure | undefined> {
    await files.remove(newChanges);
    const failure = await doCopyFiles(`${unzipped}/`, `${newChanges}/`, (percent) => progress(percent, '正在更新文件'));
    if (failure) {
      await files.remove(newChanges);
      return failure;
    }
    const renamed = await files.rename(newChanges, changes);
    return renamed.ok ? undefined : renamed;
  }

  /** Makes the copy in its final place, because the app doesn't run from it yet. */
  async function copyAll(progress: Progress): Promise<Failure | undefined> {
    patchUpdateSettings(noPatch);
    await files.remove(copy);
    const failure =
      (await doCopyFiles(packaged, copy, (percent) => progress(percent, '正在检查文件'))) ??
      (await doCopyFiles(`${unzipped}/`, copy, (percent) => progress(percent, '正在更新文件')));
    // An incomplete copy can't be used, and takes the space that photos need.
    if (failure) await files.remove(copy);
    else patchUpdateSettings({ isPatchUpdate: '1' });
    return failure;
  }

  /** Prepares the files that the copy lacks, while the app can go on running from it. Returns the reason of a failure. */
  async function prepare(progress: Progress = () => {}): Promise<string | undefined> {
    if (isUpToDate() || isFolder(changes)) return undefined;
    const room = await files.room();
    const failure = await (isInUse() ? copyChanges(progress) : copyAll(progress));
    Vek.storage(roomKey, failure?.full ? String(room) : '');
    return failure?.error;
  }

  return {
    startPage,

    /** Removes everything that belongs to an earlier package, because the installed one has its own patches. */
    async forgetOthers(): Promise<void> {
      const installed = `${packageid}@${version}`;
      if (Vek.storage(packageKey) !== installed) {
        patchUpdateSettings(noPatch);
        Vek.storage(roomKey, '');
        for (const old of [folder, copy]) await files.remove(old);
        Vek.storage(packageKey, installed);
      }
      await removeOthers(patches, folder);
    },

    /**
     * Whether there is a patch that the copy lacks. If there was too little space for the patch, it waits until there
     * is more.
     */
    async isBehind(): Promise<boolean> {
      if (!isFolder(unzipped) || isUpToDate()) return false;
      const lacking = Vek.storage(roomKey);
      return !lacking || (await files.room()) > Number(lacking) + moreRoom;
    },

    /** Decides whether the app runs from the copy or from the package, and returns that folder. */
    chooseRoot(): string {
      if (!isInUse() && !isUpToDate()) {
        patchUpdateSettings(noPatch);
        return packaged;
      }
      patchUpdateSettings({ havePatchUpdate: '1' });
      return copy;
    },

    /** Whether this patch has been unpacked before, or couldn't be used. */
    knows: (md5: string) => loadedOnce.has(md5) || files.kind(archiveOf(md5)) === 'file',

    /** Downloads the archive of a patch. False if that fails, or if the archive isn't the one that the server named. */
    async download(url: string, md5: string): Promise<boolean> {
      const loaded = await device.http.download({ url, to: newArchive });
      if (loaded.ok || loaded.full) loadedOnce.add(md5);
      const checked = loaded.ok ? await files.md5(newArchive) : loaded;
      if (checked.ok && checked.digest === md5) return true;
      await files.remove(newArchive);
      return false;
    },

    /** Unpacks the archive and returns the folder with its files. */
    async unzip(): Promise<string | undefined> {
      await files.remove(newFiles);
      if ((await files.unzip(newArchive, newFiles)).ok) return newFiles;
      await dropNew();
      return undefined;
    },

    /** Replaces the former patch by the unpacked one, which the next copy then contains. */
    async takePatch(): Promise<boolean> {
      // The copy also contains the files of the former patch. Those that the new patch doesn't change must be as in the
      // package again.
      const taken = new Set(getFiles(`${newFiles}/`));
      for (const file of getFiles(`${isFolder(unzipped) ? unzipped : former}/`)) {
        if (taken.has(file) || files.kind(packaged + file) !== 'file') continue;
        if ((await files.copy(packaged + file, `${newFiles}/${file}`)).ok) continue;
        await dropNew();
        return false;
      }
      patchUpdateSettings({ isPatchUpdate: '0' });
      await files.remove(changes);
      // The former patch is kept until the new one is in its place. If the app is killed between, it still knows which
      // files of the copy were patched.
      if (isFolder(unzipped)) {
        await files.remove(former);
        await files.rename(unzipped, former);
      }
      if (!(await files.rename(newFiles, unzipped)).ok) return false;
      await files.remove(former);
      return true;
    },

    /** Keeps the archive, under the name by which `knows` recognises its patch. */
    async keepArchive(md5: string): Promise<void> {
      await removeOthers(folder, newArchive, '.zip');
      await files.rename(newArchive, archiveOf(md5));
    },

    prepare,

    /** Updates the copy while no page runs from it. Returns the reason of a failure. */
    async update(progress: Progress): Promise<string | undefined> {
      const error = await prepare(progress);
      if (error || !isFolder(changes)) return error;
      // Moving files needs no more space. If the app is killed here, the next start moves the remaining files.
      const known = new Set([packaged, `${unzipped}/`].flatMap((from) => getFiles(from)));
      for (const file of getFiles(copy)) if (!known.has(file)) await files.remove(copy + file);
      for (const file of getFiles(`${changes}/`)) {
        await files.remove(copy + file);
        const moved = await files.rename(`${changes}/${file}`, copy + file);
        if (moved.ok) continue;
        patchUpdateSettings(noPatch);
        return moved.error;
      }
      await files.remove(changes);
      patchUpdateSettings({ isPatchUpdate: '1' });
      return undefined;
    },
  };
}
