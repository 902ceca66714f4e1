import { VekApiUI } from 'core';

/**
 * Covers the page with the loading overlay until this has ended, whether it came to something or not. The overlay of a mere
 * `VekApiUI.loader.show()` goes with the last request, but a moment later: too late for a dialog that comes next.
 */
export function covered<T>(work: Promise<T>): Promise<T> {
  const { loader } = VekApiUI;
  loader.works++;
  loader.show();
  return work.finally(() => {
    loader.works--;
    loader.hide(0);
  });
}
