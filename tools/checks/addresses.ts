// Finds files with a wrong name. The build doesn't report them: such a file replaces another, or is never loaded.
import { basename } from 'node:path';
import { editionCodes, editionSuffix, grouped } from '../files';
import { addressed } from './_pages';
import type { Finding, Sources } from './_sources';

/**
 * Words with the same letters in another order give the same result: "twk" and "tkw" both become
 * "ktw".
 */
const letters = (word: string) => word.split('').sort().join('');

export default function addresses(sources: Sources): Finding[] {
  const files = addressed(sources);
  const byAddress = grouped(files, ({ address }) => address);
  const names = new Set(files.map(({ name }) => name));
  const pages = new Set(files.filter(({ file }) => file.endsWith('.html')).map(({ name }) => name));
  const code = [...sources.values()].join('\n');

  function faultOf({ file, address, name }: (typeof files)[number]): string | false {
    const twin = byAddress.get(address)!.find((other) => other.file !== file);
    if (twin) return `has the address ${address}, as ${twin.file} has. One would replace the other.`;
    // An edition's file is in order if it is a page itself or if the common file exists, as
    // list.ts does for list_tkw.ts.
    if (editionSuffix.test(name) && (pages.has(name) || names.has(name.replace(editionSuffix, '')))) return false;
    // For a name ending in list_twk, the base ends in list and the suffix is "twk". Without such
    // an ending both are undefined, so names.has(base) is false and the suffix is never read.
    const [, base, suffix] = /^(.*)_([a-z]+)$/i.exec(name) ?? [];
    const meant = names.has(base) && editionCodes.find((edition) => letters(edition) === letters(suffix.toLowerCase()));
    if (meant) return `"${suffix}" is no edition. Is it "${meant}"?`;
    // A script without a page must be loaded by its address somewhere.
    const loadedAs = new RegExp(`(script|css)/([\\w/]+/)?${basename(name).replace(editionSuffix, '')}\\b`);
    // The code of all sources is joined, so one mention anywhere is enough, such as script/ or
    // css/ followed by the name without its edition.
    if (pages.has(name) || loadedAs.test(code)) return false;
    return `belongs to no page and nothing loads it. A module's name begins with "_"; the editions are ${editionCodes.join(', ')}.`;
  }

  return files.flatMap((one) => {
    const message = faultOf(one);
    return message ? [{ file: one.file, message }] : [];
  });
}
