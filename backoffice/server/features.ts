import { readdirSync } from 'node:fs';

const root = new URL('..', import.meta.url);

/** Runs every file in a folder `tables` or `services`: they declare what they hold, so nobody keeps a list of them. */
export async function loadFeatures(): Promise<void> {
  const files = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\/(tables|services)\/.+(?<!\.test)\.ts$/.test(file));
  for (const file of files.sort()) await import(new URL(file, root).href);
}
