import { addressOf, editionSuffix, grouped } from '../files';
import type { Sources } from './_sources';

/** The files that have their own address in the package. `name` is the address without its extension. */
export const addressed = (sources: Sources) =>
  [...sources.keys()].flatMap((file) => {
    const address = addressOf(file.slice('app/'.length));
    return address && !/\/_[^/]*$/.test(file) ? [{ file, address, name: address.replace(/\.\w+$/, '') }] : [];
  });

/** The files of each page, including those of its editions. */
export const pagesOf = (sources: Sources): string[][] =>
  [...grouped(addressed(sources), ({ name }) => name.replace(editionSuffix, '')).values()].map((page) =>
    page.map(({ file }) => file),
  );
