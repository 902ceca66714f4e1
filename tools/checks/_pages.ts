import { addressOf, editionSuffix, grouped } from '../files';
import type { Sources } from './_sources';

/** The files that become part of the package under an address of their own. `name` is that address without its ending. */
export const addressed = (sources: Sources) =>
  [...sources.keys()].flatMap((file) => {
    const address = addressOf(file.slice('app/'.length));
    return address && !/\/_[^/]*$/.test(file) ? [{ file, address, name: address.replace(/\.\w+$/, '') }] : [];
  });

/** The files of each page, those of its editions among them. */
export const pagesOf = (sources: Sources): string[][] =>
  [...grouped(addressed(sources), ({ name }) => name.replace(editionSuffix, '')).values()].map((page) =>
    page.map(({ file }) => file),
  );
