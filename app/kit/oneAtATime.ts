/**
 * A function that does nothing while it still works on its last call. It goes around what asks, reads or uploads before a
 * `save`, which guards only itself: the loading overlay doesn't cover the buttons of the window's footer.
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
