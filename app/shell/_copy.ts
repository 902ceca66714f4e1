import { Vek, type AppConfig } from 'core';

const packaged = 'widget://';
const copy = 'fs://widget/';
const patches = 'fs://patch/';
const flagsKey = 'patchUpdateSetting';
const packageKey = 'patchUpdatePackage';

/** `havePatchUpdate`: windows open their pages from the copy. `isPatchUpdate`: it holds the patch that was unpacked last. */
const noPatch = { havePatchUpdate: '0', isPatchUpdate: '0', isPatchInit: '0' };
type Flags = typeof noPatch;

const { files } = device;

function getFiles(folder: string): string[] {
  const entries = (files.list(folder) ?? []).filter((entry) => !entry.slice(folder.length).startsWith('.'));
  return entries.flatMap((entry) => (files.kind(entry) === 'folder' ? getFiles(`${entry}/`) : entry));
}

/** Copies a folder's files into the copy of the app, some at a time. Answers why one could not be copied. */
async function doCopyFiles(from: string, progress: (percent: number) => void): Promise<string | undefined> {
  const all = getFiles(from);
  let next = 0;
  let done = 0;
  let error: string | undefined;
  const work = async () => {
    while (next < all.length && !error) {
      const file = all[next++];
      const outcome = await files.copy(file, copy + file.slice(from.length));
      if (!outcome.ok) error ??= outcome.error;
      progress(Math.floor((++done * 100) / all.length));
    }
  };
  await Promise.all(Array.from({ length: 8 }, work));
  return error;
}

async function removeOthers(folder: string, kept: string, ending = ''): Promise<void> {
  const others = (files.list(folder) ?? []).filter((entry) => entry !== kept && entry.endsWith(ending));
  for (const other of others) await files.remove(other);
}

/**
 * The packaged app can't be changed. A patch is therefore laid over a copy of it, from which the app then runs. Files
 * get their final names, and flags are raised, only when the work is done: whenever the app is killed, it starts from
 * what is whole.
 */
export function createCopy({ packageid, version }: AppConfig) {
  const folder = patches + packageid;
  const unzipped = `${folder}/widget`;
  const [newArchive, newFiles] = [`${folder}/new.zip`, `${folder}/new`];
  const archiveOf = (md5: string) => `${folder}/${md5}.zip`;

  /** Answers this package's flags, after the changes given. */
  function patchUpdateSettings(changes?: Partial<Flags>): Flags {
    const kept = Vek.getJson(Vek.storage(flagsKey));
    const flags = { ...noPatch };
    for (const name of Object.keys(flags) as (keyof Flags)[])
      flags[name] = changes?.[name] ?? String(kept[`${packageid}@${name}`] ?? '0');
    const named = Object.entries(flags).map(([name, value]) => [`${packageid}@${name}`, value]);
    if (changes) Vek.storage(flagsKey, JSON.stringify(Object.fromEntries(named)));
    return flags;
  }

  const holds = (page: string) => files.kind(copy + page) === 'file';

  return {
    /** What was made for an earlier package goes: the one that is installed now has patches of its own. */
    async forgetOthers(): Promise<void> {
      const installed = `${packageid}@${version}`;
      if (Vek.storage(packageKey) !== installed) {
        patchUpdateSettings(noPatch);
        for (const old of [folder, copy]) await files.remove(old);
        Vek.storage(packageKey, installed);
      }
      await removeOthers(patches, folder);
    },

    /** Whether there is a patch that the copy lacks, or has lost together with its start page. */
    isBehind: (startPage: string) =>
      files.kind(unzipped) === 'folder' && !(patchUpdateSettings().isPatchUpdate === '1' && holds(startPage)),

    /** Settles where the app runs from. */
    chooseRoot(startPage: string): string {
      if (patchUpdateSettings().havePatchUpdate === '1' && holds(startPage)) return copy;
      patchUpdateSettings(noPatch);
      return packaged;
    },

    /** Whether this patch has been unpacked before. */
    knows: (md5: string) => files.kind(archiveOf(md5)) === 'file',

    /** False unless the archive has come, and is the one that the server named. */
    async download(url: string, md5: string): Promise<boolean> {
      const loaded = await device.http.download({ url, to: newArchive });
      const checked = loaded.ok ? await files.md5(newArchive) : loaded;
      if (checked.ok && checked.digest === md5) return true;
      await files.remove(newArchive);
      return false;
    },

    /** Answers the folder with the archive's files. An archive that can't be unpacked is loaded again the next time. */
    async unzip(): Promise<string | undefined> {
      await files.remove(newFiles);
      if ((await files.unzip(newArchive, newFiles)).ok) return newFiles;
      await files.remove(newArchive);
      return undefined;
    },

    /** What was unpacked takes the place of the former patch, and goes into the next copy. */
    async takePatch(): Promise<boolean> {
      patchUpdateSettings({ isPatchUpdate: '0' });
      await files.remove(unzipped);
      return (await files.rename(newFiles, unzipped)).ok;
    },

    /** The archive stays as the sign that its patch is known. */
    async keepArchive(md5: string): Promise<void> {
      await removeOthers(folder, newArchive, '.zip');
      await files.rename(newArchive, archiveOf(md5));
    },

    /** Makes the copy anew from package and patch. Answers why it could not. */
    async make(progress: (percent: number, text: string) => void): Promise<string | undefined> {
      patchUpdateSettings(noPatch);
      await files.remove(copy);
      const error =
        (await doCopyFiles(packaged, (percent) => progress(percent, '正在检查文件'))) ??
        (await doCopyFiles(`${unzipped}/`, (percent) => progress(percent, '正在更新文件')));
      // Half a copy is of no use, and takes the room that photos need.
      if (error) await files.remove(copy);
      else patchUpdateSettings({ havePatchUpdate: '1', isPatchUpdate: '1' });
      return error;
    },
  };
}
