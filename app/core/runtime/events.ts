import { answer } from './callbacks';

const listeners = new Map<string, ((...args: any[]) => unknown)[]>();

/** Listens for an event of this page. "AllTaskDoned" tells that no request is under way any more. */
export function on(name: string, listener: (...args: any[]) => unknown): void {
  listeners.set(name, [...(listeners.get(name) ?? []), listener]);
}

/** Tells this page's listeners; `args` are their arguments. */
export function fire(name: string, args: unknown[] = []): void {
  for (const listener of listeners.get(name) ?? []) answer(listener, ...args);
}
