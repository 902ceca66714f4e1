import { pageObject } from './Brel';

/**
 * The page's functions by name. Markup, page parameters and other pages call functions by name, and only this registry
 * turns a name into code.
 */
export const registry: Record<string, any> = {};

type Functions = Record<string, any>;

/**
 * Adds functions to the page's registry and returns them. Call them through the returned object, because an edition's
 * add-on may have replaced any of them. `ready` runs when the page has started.
 */
export function definePage<T extends Functions>(functions: T): T {
  if (functions.ready && !registry.ready) pageObject.ready((config) => registry.ready(config));
  return Object.assign(registry, functions) as T;
}

/** A copy of the page's current functions, so that an edition's add-on can call those that it replaces. */
export const basePage = <T extends Functions>(): T => ({ ...registry }) as T;

/** Replaces functions of the page, as an edition's add-on does: `changePage<typeof page>({ openMember() { … } })`. */
export function changePage<T extends Functions>(changes: Partial<T>): void {
  Object.assign(registry, changes);
}
