/**
 * Calls a page's callback, if there is one. An error in the callback is reported like any other, and doesn't stop the
 * calling code.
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
