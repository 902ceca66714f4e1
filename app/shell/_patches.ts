import { removeOthers } from './_files';

const { files } = device;

/** Fetches patches into a folder: downloads their archives, checks them and unpacks them. */
export function createPatches(folder: string) {
  const [newArchive, newFiles] = [`${folder}/new.zip`, `${folder}/new`];
  const archiveOf = (md5: string) => `${folder}/${md5}.zip`;
  /** The digests of the archives that were downloaded since the start. If one couldn't be used, it isn't downloaded again. */
  const loadedOnce = new Set<string>();

  /** Removes an archive that can't be used, and its files, to free the space. */
  async function drop(): Promise<void> {
    for (const path of [newArchive, newFiles]) await files.remove(path);
  }

  return {
    drop,

    /** Whether this patch has been unpacked before, or couldn't be used. */
    knows: (md5: string) => loadedOnce.has(md5) || files.kind(archiveOf(md5)) === 'file',

    /** Downloads the archive of a patch. False if that fails, or if the archive isn't the one that the server named. */
    async load(url: string, md5: string): Promise<boolean> {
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
      await drop();
      return undefined;
    },

    /** Keeps the archive, under the name by which `knows` recognises its patch. */
    async keep(md5: string): Promise<void> {
      await removeOthers(folder, newArchive, '.zip');
      await files.rename(newArchive, archiveOf(md5));
    },
  };
}
