import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';

const owners = new Map<string, string>();

/** The nearest file on the stack that is not the server's own. */
function declaringFile(): string {
  const files = [...(new Error().stack ?? '').matchAll(/(?:file:\/\/)?\/[^\s():]+\.ts/g)].map(([file]) => file);
  const file = files.find((one) => !/\/backoffice\/server\/\w+\.ts$/.test(one)) ?? '';
  return relative('.', file.startsWith('file:') ? fileURLToPath(file) : file);
}

/** A table or a service has one owner: a second one would take the place of the first without a word. Answers its file. */
export function claim(what: string): string {
  const file = declaringFile();
  if (owners.has(what)) throw new Error(`The ${what} is declared twice: in ${owners.get(what)} and in ${file}`);
  owners.set(what, file);
  return file;
}
