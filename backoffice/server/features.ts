import { readdirSync, statSync } from 'node:fs';
import { isOwn } from './own';

const project = new URL('../..', import.meta.url);

/** All files in folders named `tables` or `services`. They are found by their folder, so there is no list of them to keep. */
export const featureFiles = (): string[] =>
  readdirSync(new URL('backoffice', project), { recursive: true, encoding: 'utf8' })
    .map((file) => `backoffice/${file.replaceAll('\\', '/')}`)
    .filter((file) => /\/(tables|services)\/.+(?<!\.test)\.ts$/.test(file))
    .sort();

/** Loads all feature files, which declares their tables and services. */
export async function loadFeatures(): Promise<void> {
  const files = featureFiles();
  // When two files declare the same name, the one that is loaded later fails. So the files of this run come last, where a failure
  // isn't passed over. The others come by age, so that a new file with a taken name fails, not the file that had the name first.
  const changedAt = (file: string) => statSync(new URL(file, project), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const others = files.filter((file) => !isOwn(file)).sort((one, other) => changedAt(one) - changedAt(other));
  for (const file of [...others, ...files.filter(isOwn)]) {
    await import(new URL(file, project).href).catch((error: Error) => {
      if (isOwn(file)) throw error;
      console.warn(`Passed over ${file}: ${error.message.split('\n')[0]}`);
    });
  }
}
