import { pageObject } from './Brel';

/**
 * The page's functions by name. Markup, page parameters and other pages name them, so this is the one place where a
 * name turns into code.
 */
export const registry: Record<string, any> = {};

type Functions = Record<string, any>;

/**
 * Enters a page's functions into its registry and returns them. Call them through what is returned: an edition's
 * add-on may have replaced any of them. `ready` runs when the page has started.
 */
export function definePage<T extends Functions>(functions: T): T {
  if (functions.ready && !registry.ready) pageObject.ready((config) => registry.ready(config));
  return Object.assign(registry, functions) as T;
}

/** The page's functions as they are now, for an edition's add-on that calls those it replaces. */
export const basePage = <T extends Functions>(): T => ({ ...registry }) as T;

/** Replaces functions of the page, as an edition's add-on does: `changePage<typeof page>({ openMember() { … } })`. */
export function changePage<T extends Functions>(changes: Partial<T>): void {
  Object.assign(registry, changes);
}
