import { webAddress } from './paths';
import { Tree } from './tree';

/**
 * The files of the packaged app. They can't be changed, and their list is known, so that searching for a file needs no
 * request.
 */
export const packaged = new Tree();

const texts = new Map<string, string | null>();

export async function loadPackage(): Promise<boolean> {
  const load = (path: string) => fetch(webAddress({ root: 'widget', path })).catch(() => null);
  const [list, config] = await Promise.all([load('files.json'), load('res/config.json')]);
  if (!list?.ok) return false;
  for (const path of (await list.json()) as string[]) packaged.add(path);
  // Every page reads the configuration first, so it is loaded in advance.
  if (config?.ok) texts.set('res/config.json', await config.text());
  return true;
}

/** Reads the text of a packaged file. It is loaded from the server only once, and then kept in memory. */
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
