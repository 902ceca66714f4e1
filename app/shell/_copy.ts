// The installed app can't be changed. So a patch is applied to a copy of the app, from which the app then runs. The app
// can be killed at any time. What the folders mean when it starts again:
//
//   widget://             the installed app; it runs as long as there is no complete copy
//   fs://widget/          the copy: the installed app with a patch; complete if one of the flags below is set
//   fs://patch/<package>  the patches for the installed package; those for other packages are removed
//     <digest>.zip        the archive of the last patch, by which the phone knows that it has this patch
//     new.zip, new/       a patch that has not been fetched completely, and will be fetched again
//     widget/             the files of the last patch
//     former/             the files of the patch before, if the last one has not yet taken its place
//     changing/           files of the last patch that have not all been copied, and will be copied again
//     changes/            all files of the last patch, which must be moved into the copy before a page runs from it
import { type AppConfig, Vek } from 'core';
import { doCopyFiles, type Failure, getFiles, isFolder, removeOthers } from './_files';

const packaged = 'widget://';
const copy = 'fs://widget/';
const packages = 'fs://patch/';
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

/**
 * So much space must have become free before a patch is tried again that found too little. The free space on a phone
 * always varies a little.
 */
const moreRoomBytes = 1_000_000;

const { files } = device;

/**
 * All work that takes long or needs space is done outside the folders that the app uses. Files get their final names,
 * and flags are set, only after this work.
 */
export function createCopy({ packageid, version, root }: AppConfig) {
  const startPage = /^widget:\/\/(\w+\.html)$/.exec(root ?? '')?.[1];
  const patches = packages + packageid;
  const [patch, former] = [`${patches}/widget`, `${patches}/former`];
  const [newChanges, changes] = [`${patches}/changing`, `${patches}/changes`];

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

  async function copyChanges(progress: Progress): Promise<Failure | undefined> {
    await files.remove(newChanges);
    const failure = await doCopyFiles(`${patch}/`, `${newChanges}/`, (percent) => progress(percent, '正在更新文件'));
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
      (await doCopyFiles(`${patch}/`, copy, (percent) => progress(percent, '正在更新文件')));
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
    /** The folder for this package's patches. */
    patches,

    /** Removes everything that belongs to an earlier package, because the installed one has its own patches. */
    async forgetOthers(): Promise<void> {
      const installed = `${packageid}@${version}`;
      if (Vek.storage(packageKey) !== installed) {
        patchUpdateSettings(noPatch);
        Vek.storage(roomKey, '');
        for (const old of [patches, copy]) await files.remove(old);
        Vek.storage(packageKey, installed);
      }
      await removeOthers(packages, patches);
    },

    /**
     * Whether there is a patch that the copy lacks. If there was too little space for the patch, it waits until there
     * is more.
     */
    async isBehind(): Promise<boolean> {
      if (!isFolder(patch) || isUpToDate()) return false;
      const lacking = Vek.storage(roomKey);
      return !lacking || (await files.room()) > Number(lacking) + moreRoomBytes;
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

    /** Replaces the former patch by the one in a folder, which the next copy then contains. */
    async takePatch(newFiles: string): Promise<boolean> {
      // The copy also contains the files of the former patch. Those that the new patch doesn't change must be as in the
      // package again.
      const taken = new Set(getFiles(`${newFiles}/`));
      for (const file of getFiles(`${isFolder(patch) ? patch : former}/`)) {
        if (taken.has(file) || files.kind(packaged + file) !== 'file') continue;
        if (!(await files.copy(packaged + file, `${newFiles}/${file}`)).ok) return false;
      }
      patchUpdateSettings({ isPatchUpdate: '0' });
      await files.remove(changes);
      // The former patch is kept until the new one is in its place. If the app is killed between, it still knows which
      // files of the copy were patched.
      if (isFolder(patch)) {
        await files.remove(former);
        await files.rename(patch, former);
      }
      if (!(await files.rename(newFiles, patch)).ok) return false;
      await files.remove(former);
      return true;
    },

    prepare,

    /** Updates the copy while no page runs from it. Returns the reason of a failure. */
    async update(progress: Progress): Promise<string | undefined> {
      const error = await prepare(progress);
      if (error || !isFolder(changes)) return error;
      // Moving files needs no more space. If the app is killed here, the next start moves the remaining files.
      const known = new Set([packaged, `${patch}/`].flatMap((from) => getFiles(from)));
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
