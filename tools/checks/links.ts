// Finds addresses without a page, which would open an empty window.
import { beside, editionSuffix } from '../files';
import { addressed } from './_pages';
import { type Finding, search, type Sources } from './_sources';

const address = /['"`](?:widget:\/\/|fs:\/\/widget\/)?((?:html|error)\/[\w/-]+)(?:\.html)?['"`]/g;

export default function links(sources: Sources): Finding[] {
  const files = addressed(sources);
  // If only an edition has a page, the code that opens it has already checked the edition.
  const known = new Set(files.flatMap(({ name, address }) => [name.replace(editionSuffix, ''), beside(address, 'script')]));
  const isFolder = (name: string) => files.some((file) => file.address.startsWith(`${name}/`));
  return search(sources, /\.(ts|html)$/, address, ([, name]) => {
    const common = name!.replace(editionSuffix, '');
    return !known.has(common) && !isFolder(common) && `opens "${name}", which is no page.`;
  });
}
