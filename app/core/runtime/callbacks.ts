/**
 * Calls back a page, if it wants that. A fault of the page is reported as any other, and doesn't stop the rest of what
 * called back.
 */
export function answer(callback: unknown, ...args: unknown[]): void {
  if (typeof callback !== 'function') return;
  try {
    callback(...args);
  } catch (error) {
    queueMicrotask(() => {
      throw error;
    });
  }
}
