import { addressOf, editions } from '../files';
import type { Sources } from './_sources';

export const editionCodes = Object.keys(editions()).filter((code) => code !== 'base');
export const editionSuffix = new RegExp(`_(${editionCodes.join('|')})$`);

/** The files that become part of the package under an address of their own. `name` is that address without its ending. */
export const addressed = (sources: Sources) =>
  [...sources.keys()].flatMap((file) => {
    const address = addressOf(file.slice('app/'.length));
    return address && !/\/_[^/]*$/.test(file) ? [{ file, address, name: address.replace(/\.\w+$/, '') }] : [];
  });

/** The files of each page, those of its editions among them. */
export function pagesOf(sources: Sources): string[][] {
  const pages = new Map<string, string[]>();
  for (const { file, name } of addressed(sources)) {
    const base = name.replace(editionSuffix, '');
    pages.set(base, [...(pages.get(base) ?? []), file]);
  }
  return [...pages.values()];
}
