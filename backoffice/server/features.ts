import { readdirSync, statSync } from 'node:fs';
import { isOwn } from './own';

const project = new URL('../..', import.meta.url);

/** Every file in a folder `tables` or `services`. They declare what they hold, so nobody keeps a list of them. */
export const featureFiles = (): string[] =>
  readdirSync(new URL('backoffice', project), { recursive: true, encoding: 'utf8' })
    .map((file) => `backoffice/${file.replaceAll('\\', '/')}`)
    .filter((file) => /\/(tables|services)\/.+(?<!\.test)\.ts$/.test(file))
    .sort();

/** Runs them. */
export async function loadFeatures(): Promise<void> {
  const files = featureFiles();
  // Of two files that declare one name the later is refused. So one's own come last, where that is not passed over, and
  // the others by their age: whoever has just taken a name doesn't rob everybody of the file that had it.
  const changedAt = (file: string) => statSync(new URL(file, project), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const others = files.filter((file) => !isOwn(file)).sort((one, other) => changedAt(one) - changedAt(other));
  for (const file of [...others, ...files.filter(isOwn)]) {
    await import(new URL(file, project).href).catch((error: Error) => {
      if (isOwn(file)) throw error;
      console.warn(`Passed over ${file}: ${error.message.split('\n')[0]}`);
    });
  }
}
