import { type FSWatcher, readdirSync, watch } from 'node:fs';
import { join } from 'node:path';

/** Watches each folder by itself. On Linux a recursive watcher stops noticing a file once an editor has saved it by renaming. */
const watchAll = (folder: string, onSaved: (file: string) => void): FSWatcher[] => [
  watch(folder, (_, name) => onSaved(`${folder}/${name ?? ''}`)),
  ...readdirSync(folder, { withFileTypes: true }).flatMap((one) =>
    one.isDirectory() ? watchAll(join(folder, one.name), onSaved) : [],
  ),
];

/**
 * Calls `act` now, and again whenever files of these folders have been saved for which `counts` is true. Each call ends
 * before the next begins.
 */
export async function follow(
  folders: string[],
  counts: (file: string) => boolean,
  act: () => Promise<void> | void,
): Promise<void> {
  let watchers: FSWatcher[] = [];
  let timer: NodeJS.Timeout | undefined;
  let isActing = false;
  const onSaved = (file: string) => {
    if (!counts(file.replaceAll('\\', '/'))) return;
    clearTimeout(timer);
    timer = setTimeout(run, 50);
  };
  async function run(): Promise<void> {
    if (isActing) return void (timer = setTimeout(run, 50));
    isActing = true;
    try {
      const former = watchers;
      // There may be new folders to watch.
      watchers = folders.flatMap((folder) => watchAll(folder, onSaved));
      for (const watcher of former) watcher.close();
      await act();
    } catch (error) {
      // The last result stays. A folder may have been removed while it was being read. The bundler has already reported
      // its own errors.
      if (!('errors' in (error as object))) console.error((error as Error).message);
    }
    isActing = false;
  }
  await run();
}
