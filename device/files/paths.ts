import { edition } from '../app/edition';

/** `album` holds the phone's own photos: the app gets copies of them, never their addresses. */
export type Root = 'widget' | 'fs' | 'cache' | 'album';

export interface Place {
  root: Root;
  /** Without a slash at either end; empty for the root itself. */
  path: string;
}

/** Where a local address leads; null for other addresses and for those that would leave their root. */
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

/** The web address under which a page of a local root runs. */
export function webAddress(place: Place, query = ''): string {
  return `/app/${edition}/${place.root}/${place.path.split('/').map(encodeURIComponent).join('/')}${query}`;
}
