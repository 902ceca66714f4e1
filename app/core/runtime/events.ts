import { answer } from './callbacks';

/** The page's listeners by event name. */
export const events = new Map<string, ((...args: any[]) => unknown)[]>();

/** Listens for an event of this page. "AllTaskDoned" is sent when the last request under way has ended. */
export function on(name: string, listener: (...args: any[]) => unknown): void {
  events.set(name, [...(events.get(name) ?? []), listener]);
}

/** Calls this page's listeners of an event with `args`. */
export function fire(name: string, args: unknown[] = []): void {
  for (const listener of events.get(name) ?? []) answer(listener, ...args);
}
