import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';

const owners = new Map<string, string>();

/**
 * The file that declares something: the nearest file on the stack outside of `server`. Files have a line number there. In the
 * bundled server functions are called like files too, but have none.
 */
function declaringFile(): string {
  const files = [...(new Error().stack ?? '').matchAll(/(?:file:\/\/)?\/[^\s():]+\.ts(?=:\d)/g)].map(([file]) => file);
  const file = files.find((one) => !/\/backoffice\/server\/\w+\.ts$/.test(one)) ?? '';
  return relative('.', file.startsWith('file:') ? fileURLToPath(file) : file);
}

/** Refuses a second declaration of a table or service, which would silently replace the first. Returns the declaring file. */
export function claim(what: string): string {
  const file = declaringFile();
  if (owners.has(what)) throw new Error(`The ${what} is declared twice: in ${owners.get(what)} and in ${file}`);
  owners.set(what, file);
  return file;
}
