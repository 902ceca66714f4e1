/**
 * A function that does nothing while it still works on its last call. The buttons of a window's footer need it: the
 * loading overlay covers the page above them, and a second tap would send or save the same again.
 */
export function oneAtATime(act: () => Promise<unknown>): () => Promise<void> {
  let isRunning = false;
  return async () => {
    if (isRunning) return;
    isRunning = true;
    try {
      await act();
    } finally {
      isRunning = false;
    }
  };
}
