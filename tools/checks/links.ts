// An address that no page answers opens an empty window.
import { beside, editionSuffix } from '../files';
import { addressed } from './_pages';
import { type Finding, search, type Sources } from './_sources';

const address = /['"`](?:widget:\/\/|fs:\/\/widget\/)?((?:html|error)\/[\w/-]+)(?:\.html)?['"`]/g;

export default function links(sources: Sources): Finding[] {
  const files = addressed(sources);
  // Where only an edition has a page, the code that opens it asks for that edition first.
  const known = new Set(files.flatMap(({ name, address }) => [name.replace(editionSuffix, ''), beside(address, 'script')]));
  const isFolder = (name: string) => files.some((file) => file.address.startsWith(`${name}/`));
  return search(sources, /\.(ts|html)$/, address, ([, name]) => {
    const common = name!.replace(editionSuffix, '');
    return !known.has(common) && !isFolder(common) && `opens "${name}", which is no page.`;
  });
}
