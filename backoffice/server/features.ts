import { readdirSync } from 'node:fs';
import { isOwn } from './own';

const project = new URL('../..', import.meta.url);

/** Runs every file in a folder `tables` or `services`: they declare what they hold, so nobody keeps a list of them. */
export async function loadFeatures(): Promise<void> {
  const files = readdirSync(new URL('backoffice', project), { recursive: true, encoding: 'utf8' })
    .map((file) => `backoffice/${file.replaceAll('\\', '/')}`)
    .filter((file) => /\/(tables|services)\/.+(?<!\.test)\.ts$/.test(file))
    .sort();
  // One's own files come last, so that a name which another feature has taken is refused there and not passed over.
  for (const file of [...files.filter((one) => !isOwn(one)), ...files.filter(isOwn)]) {
    await import(new URL(file, project).href).catch((error: Error) => {
      if (isOwn(file)) throw error;
      console.warn(`Passed over ${file}: ${error.message.split('\n')[0]}`);
    });
  }
}
