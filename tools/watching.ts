import { type FSWatcher, readdirSync, watch } from 'node:fs';
import { join } from 'node:path';

/** Folder by folder: on Linux a recursive watcher loses sight of a file once an editor has saved it by renaming. */
const watchAll = (folder: string, onSaved: (file: string) => void): FSWatcher[] => [
  watch(folder, (_, name) => onSaved(`${folder}/${name ?? ''}`)),
  ...readdirSync(folder, { withFileTypes: true }).flatMap((one) =>
    one.isDirectory() ? watchAll(join(folder, one.name), onSaved) : [],
  ),
];

/** Acts now, and again whenever files of these folders that count have been saved. One time ends before the next begins. */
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
      // There may be new folders.
      watchers = folders.flatMap((folder) => watchAll(folder, onSaved));
      for (const watcher of former) watcher.close();
      await act();
    } catch (error) {
      // What was made last stays. A folder may go while it is looked through; what the bundler finds it has said itself.
      if (!('errors' in (error as object))) console.error((error as Error).message);
    }
    isActing = false;
  }
  await run();
}
