import { webAddress } from './paths';
import { Tree } from './tree';

/** The packaged app: read-only, and known by its list, so that looking for a file needs no request. */
export const packaged = new Tree();

const texts = new Map<string, string | null>();

export async function loadPackage(): Promise<boolean> {
  const load = (path: string) => fetch(webAddress({ root: 'widget', path })).catch(() => null);
  const [list, config] = await Promise.all([load('files.json'), load('res/config.json')]);
  if (!list?.ok) return false;
  for (const path of (await list.json()) as string[]) packaged.add(path);
  // Every page reads the configuration first.
  if (config?.ok) texts.set('res/config.json', await config.text());
  return true;
}

/** Asks the server for a text once; after that it is in memory, as a file of the phone would be. */
export function readPackaged(path: string): string | null {
  if (packaged.kind(path) !== 'file') return null;
  const known = texts.get(path);
  if (known !== undefined) return known;
  const request = new XMLHttpRequest();
  request.open('GET', webAddress({ root: 'widget', path }), false);
  try {
    request.send();
  } catch {
    return null;
  }
  const text = request.status === 200 ? request.responseText : null;
  if (text !== null) texts.set(path, text);
  return text;
}

export async function packagedBlob(path: string): Promise<Blob | null> {
  if (packaged.kind(path) !== 'file') return null;
  const answer = await fetch(webAddress({ root: 'widget', path })).catch(() => null);
  return answer?.ok ? answer.blob() : null;
}
