import { Vek, VekApi, type AppConfig } from 'core';
import type { Outcome } from '../../device/contract';

const packaged = 'widget://';
const copy = 'fs://widget/';
const patches = 'fs://patch/';
const flagsKey = 'patchUpdateSetting';
const packageKey = 'patchUpdatePackage';
const roomKey = 'patchUpdateRoom';

/** `havePatchUpdate`: windows open their pages from the copy. `isPatchUpdate`: it holds the patch that was unpacked last. */
const noPatch = { havePatchUpdate: '0', isPatchUpdate: '0', isPatchInit: '0' };
type Flags = typeof noPatch;

type Progress = (percent: number, text: string) => void;
type Failure = Extract<Outcome, { ok: false }>;

/** The room on a phone is never quite the same; a patch that found none needs clearly more. */
const moreRoom = 1_000_000;

const { files } = device;
const isFolder = (path: string) => files.kind(path) === 'folder';

/** Paths of all that stands in a folder. */
function list(folder: string): string[] {
  const found = files.list(folder);
  if (!found) VekApi.fire('log', [`readDir error:${folder}`]);
  return found ?? [];
}

/** Paths of all files in a folder and below it, relative to it. */
function getFiles(folder: string, below = ''): string[] {
  const names = list(folder + below).map((entry) => entry.slice(folder.length));
  const own = names.filter((name) => !name.slice(below.length).startsWith('.'));
  return own.flatMap((name) => (isFolder(folder + name) ? getFiles(folder, `${name}/`) : name));
}

/** Copies a folder's files into another, some at a time. Answers the first failure. */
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
 * The packaged app can't be changed. A patch is therefore laid over a copy of it, from which the app then runs. All that
 * takes long or needs room is done beside the running app and what it runs from. Files get their final names, and flags are
 * raised, only when the work is done: whenever the app is killed, it starts from what is whole.
 */
export function createCopy({ packageid, version, root }: AppConfig) {
  const startPage = /^widget:\/\/(\w+\.html)$/.exec(root ?? '')?.[1];
  const folder = patches + packageid;
  const unzipped = `${folder}/widget`;
  const former = `${folder}/former`;
  const [newArchive, newFiles] = [`${folder}/new.zip`, `${folder}/new`];
  /** What the copy still lacks: on its way, and then whole. */
  const [newChanges, changes] = [`${folder}/changing`, `${folder}/changes`];
  const archiveOf = (md5: string) => `${folder}/${md5}.zip`;
  /** Archives that have come since the start. One that was of no use would be no better a second time. */
  const loadedOnce = new Set<string>();

  /** Answers this package's flags, after the changes given. */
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

  /** What is of no use takes no room. */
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

  /** The app doesn't run from the copy as yet, so it can be made in its place. */
  async function copyAll(progress: Progress): Promise<Failure | undefined> {
    patchUpdateSettings(noPatch);
    await files.remove(copy);
    const failure =
      (await doCopyFiles(packaged, copy, (percent) => progress(percent, '正在检查文件'))) ??
      (await doCopyFiles(`${unzipped}/`, copy, (percent) => progress(percent, '正在更新文件')));
    // Half a copy is of no use, and takes the room that photos need.
    if (failure) await files.remove(copy);
    else patchUpdateSettings({ isPatchUpdate: '1' });
    return failure;
  }

  /** Gets ready what the copy lacks, while the app may go on running from it. Answers why it could not. */
  async function prepare(progress: Progress = () => {}): Promise<string | undefined> {
    if (isUpToDate() || isFolder(changes)) return undefined;
    const room = await files.room();
    const failure = await (isInUse() ? copyChanges(progress) : copyAll(progress));
    Vek.storage(roomKey, failure?.full ? String(room) : '');
    return failure?.error;
  }

  return {
    startPage,

    /** What was made for an earlier package goes: the one that is installed now has patches of its own. */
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

    /** Whether a patch waits that the copy lacks. One that found no room waits until there is more. */
    async isBehind(): Promise<boolean> {
      if (!isFolder(unzipped) || isUpToDate()) return false;
      const lacking = Vek.storage(roomKey);
      return !lacking || (await files.room()) > Number(lacking) + moreRoom;
    },

    /** Settles where the app runs from. */
    chooseRoot(): string {
      if (!isInUse() && !isUpToDate()) {
        patchUpdateSettings(noPatch);
        return packaged;
      }
      patchUpdateSettings({ havePatchUpdate: '1' });
      return copy;
    },

    /** Whether this patch has been unpacked before, or was of no use. */
    knows: (md5: string) => loadedOnce.has(md5) || files.kind(archiveOf(md5)) === 'file',

    /** False unless the archive has come, and is the one that the server named. */
    async download(url: string, md5: string): Promise<boolean> {
      const loaded = await device.http.download({ url, to: newArchive });
      if (loaded.ok || loaded.full) loadedOnce.add(md5);
      const checked = loaded.ok ? await files.md5(newArchive) : loaded;
      if (checked.ok && checked.digest === md5) return true;
      await files.remove(newArchive);
      return false;
    },

    /** Answers the folder with the archive's files. */
    async unzip(): Promise<string | undefined> {
      await files.remove(newFiles);
      if ((await files.unzip(newArchive, newFiles)).ok) return newFiles;
      await dropNew();
      return undefined;
    },

    /** What was unpacked takes the place of the former patch, and goes into the next copy. */
    async takePatch(): Promise<boolean> {
      // The copy holds the former patch too. What the new one leaves alone is again as it was packaged.
      const taken = new Set(getFiles(`${newFiles}/`));
      for (const file of getFiles(`${isFolder(unzipped) ? unzipped : former}/`)) {
        if (taken.has(file) || files.kind(packaged + file) !== 'file') continue;
        if ((await files.copy(packaged + file, `${newFiles}/${file}`)).ok) continue;
        await dropNew();
        return false;
      }
      patchUpdateSettings({ isPatchUpdate: '0' });
      await files.remove(changes);
      // An app that is killed here still knows what its copy holds.
      if (isFolder(unzipped)) {
        await files.remove(former);
        await files.rename(unzipped, former);
      }
      if (!(await files.rename(newFiles, unzipped)).ok) return false;
      await files.remove(former);
      return true;
    },

    /** The archive stays as the sign that its patch is known. */
    async keepArchive(md5: string): Promise<void> {
      await removeOthers(folder, newArchive, '.zip');
      await files.rename(newArchive, archiveOf(md5));
    },

    prepare,

    /** Brings the copy up to date while no page runs from it. Answers why it could not. */
    async update(progress: Progress): Promise<string | undefined> {
      const error = await prepare(progress);
      if (error || !isFolder(changes)) return error;
      // This takes no more room. Whatever ends it, the next start goes on with what is left.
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
