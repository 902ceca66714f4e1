import { Vek, type AppConfig } from 'core';

const packaged = 'widget://';
const copy = 'fs://widget/';
const flagsKey = 'patchUpdateSetting';
const packageKey = 'patchUpdatePackage';

/** Told how many per cent are done. */
type Progress = (text: string, percent: number) => void;

function filesBelow(folder: string): string[] {
  const entries = (device.files.list(folder) ?? []).filter((entry) => !entry.slice(folder.length).startsWith('.'));
  return entries.flatMap((entry) => (device.files.kind(entry) === 'folder' ? filesBelow(`${entry}/`) : entry));
}

/** Copies a folder's files into the copy of the app, some at a time. Answers why one could not be copied. */
async function copyFiles(from: string, progress: (percent: number) => void): Promise<string | undefined> {
  const files = filesBelow(from);
  let next = 0;
  let done = 0;
  let error: string | undefined;
  const work = async () => {
    while (next < files.length && !error) {
      const file = files[next++];
      const outcome = await device.files.copy(file, copy + file.slice(from.length));
      if (!outcome.ok) error ??= outcome.error;
      progress(Math.floor((++done * 100) / files.length));
    }
  };
  await Promise.all(Array.from({ length: 8 }, work));
  return error;
}

/**
 * The packaged app can't be changed. A patch is therefore laid over a copy of it, from which the app then runs. A patch
 * waits, unpacked, until the copy is complete: whenever the app is killed, it starts from what is whole.
 */
export function createCopy({ packageid: packageId, version }: AppConfig) {
  const folder = `fs://patch/${packageId}/`;
  const waiting = `${folder}widget`;

  /** Windows open their pages from the copy while these flags are set. */
  function use(isPatched: boolean): void {
    const flag = isPatched ? '1' : '0';
    const flags = { havePatchUpdate: flag, isPatchUpdate: flag, isPatchInit: '0' };
    const named = Object.entries(flags).map(([name, value]) => [`${packageId}@${name}`, value]);
    Vek.storage(flagsKey, JSON.stringify(Object.fromEntries(named)));
  }

  function isComplete(): boolean {
    const flags = Vek.getJson(Vek.storage(flagsKey));
    return ['havePatchUpdate', 'isPatchUpdate'].every((name) => String(flags[`${packageId}@${name}`]) === '1');
  }

  return {
    /** Where the app runs from: a page that the copy lacks shows that it is none. */
    root(startPage: string): string {
      const isPatched = isComplete() && device.files.kind(copy + startPage) === 'file';
      use(isPatched);
      return isPatched ? copy : packaged;
    },

    isPatchWaiting: () => device.files.kind(waiting) === 'folder',

    /** Whether this patch has been unpacked before. */
    knows: (md5: string) => device.files.kind(`${folder}${md5}.zip`) === 'file',

    /** What was made for an earlier package goes: the one that is installed now has patches of its own. */
    async forgetOthers(): Promise<void> {
      const installed = `${packageId}@${version}`;
      if (Vek.storage(packageKey) === installed) return;
      use(false);
      for (const old of ['fs://patch', copy]) await device.files.remove(old);
      Vek.storage(packageKey, installed);
    },

    /** Loads a patch, checks and unpacks it. Answers what went wrong; the next attempt then begins anew. */
    async fetch(url: string, md5: string): Promise<'download' | 'archive' | undefined> {
      const [archive, unpacked] = [`${folder}new.zip`, `${folder}new`];
      const loaded = await device.http.download({ url, to: archive });
      const checked = loaded.ok && (await device.files.md5(archive));
      if (!checked || !checked.ok || checked.digest !== md5) {
        await device.files.remove(archive);
        return 'download';
      }
      await device.files.remove(unpacked);
      const { ok } = await device.files.unzip(archive, unpacked);
      if (!ok) {
        await device.files.remove(archive);
        return 'archive';
      }
      // Under their final names patch and archive are whole. The archive stays as the sign that this patch is known.
      await device.files.remove(waiting);
      await device.files.rename(unpacked, waiting);
      const known = (device.files.list(folder) ?? []).filter((entry) => entry.endsWith('.zip') && entry !== archive);
      for (const old of known) await device.files.remove(old);
      await device.files.rename(archive, `${folder}${md5}.zip`);
      return undefined;
    },

    /** Makes the copy anew, with the patch that waits. Answers why it could not. */
    async make(progress: Progress): Promise<string | undefined> {
      use(false);
      await device.files.remove(copy);
      const error =
        (await copyFiles(packaged, (percent) => progress('正在检查文件', percent))) ??
        (await copyFiles(`${waiting}/`, (percent) => progress('正在更新文件', percent)));
      if (error) return error;
      use(true);
      await device.files.remove(waiting);
      return undefined;
    },
  };
}
