import { answer } from './callbacks';

/** The page's listeners by the name of their event. */
export const events = new Map<string, ((...args: any[]) => unknown)[]>();

/** Listens for an event of this page. "AllTaskDoned" tells that no request is under way any more. */
export function on(name: string, listener: (...args: any[]) => unknown): void {
  events.set(name, [...(events.get(name) ?? []), listener]);
}

/** Tells this page's listeners; `args` are their arguments. */
export function fire(name: string, args: unknown[] = []): void {
  for (const listener of events.get(name) ?? []) answer(listener, ...args);
}
