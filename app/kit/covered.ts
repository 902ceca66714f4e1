import { VekApiUI } from 'core';

/**
 * Covers the page with the loading overlay until `work` has ended, successfully or not. The overlay of a mere
 * `VekApiUI.loader.show()` disappears a moment after the last request: too late for a dialog that comes next.
 */
export function covered<T>(work: Promise<T>): Promise<T> {
  const { loader } = VekApiUI;
  loader.works++;
  // An overlay that is already there keeps its words.
  if (!loader.isShow) loader.show();
  return work.finally(() => {
    loader.works--;
    loader.hide(0);
  });
}
