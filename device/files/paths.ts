import { edition } from '../app/edition';

/** The roots of local addresses. `album` contains the phone's photos: the app gets copies of them, never their addresses. */
export type Root = 'widget' | 'fs' | 'cache' | 'album';

export interface Place {
  root: Root;
  /** The path without a slash at either end; empty for the root itself. */
  path: string;
}

/** The place that a local address names; null for other addresses, and for those that would lead out of their root. */
export function placeOf(address: string): Place | null {
  const parts = /^(widget|fs|cache|album):\/\/([^?#]*)/.exec(address);
  if (!parts) return null;
  const path: string[] = [];
  for (const part of parts[2].split('/')) {
    if (part === '..' && !path.length) return null;
    if (part === '..') path.pop();
    else if (part && part !== '.') path.push(part);
  }
  return { root: parts[1] as Root, path: path.join('/') };
}

export const addressOf = (place: Place) => `${place.root}://${place.path}`;

/** The web address for a page in a local folder. */
export function webAddress(place: Place, query = ''): string {
  return `/app/${edition}/${place.root}/${place.path.split('/').map(encodeURIComponent).join('/')}${query}`;
}
