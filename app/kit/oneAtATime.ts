/**
 * A function that ignores calls while its last call is still at work. Use it for a button that asks, reads or uploads
 * before it calls `save`: `save` guards only itself, and the loading overlay doesn't cover the buttons of the window's
 * footer.
 */
export function oneAtATime<Given extends unknown[]>(
  act: (...given: Given) => Promise<unknown>,
): (...given: Given) => Promise<void> {
  let isRunning = false;
  return async (...given) => {
    if (isRunning) return;
    isRunning = true;
    try {
      await act(...given);
    } finally {
      isRunning = false;
    }
  };
}
