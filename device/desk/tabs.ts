import { $, h } from '../screen/dom';
import { edition } from '../app/edition';
import { loadWritten } from '../files/writable';

/**
 * Lets the app run in only one tab of the browser at a time, because two tabs would overwrite each other's data. The
 * other tab keeps its pages as they are, and can take over again. The promise settles when this tab may go on.
 */
export function beTheOnlyTab(): Promise<void> {
  // On an address without HTTPS the browser offers no locks. The app still runs there.
  if (!navigator.locks) return Promise.resolve();
  return new Promise((go) => hold({ ifAvailable: true }, go));
}

function hold(options: LockOptions, go: () => void): void {
  let here = false;
  const held = navigator.locks.request(`phone-${edition}`, options, (lock) => {
    // If the other tab is only being reloaded, it releases the lock within this time.
    if (!lock) return hold({ signal: AbortSignal.timeout(1000) }, go);
    here = true;
    go();
    return new Promise(() => undefined);
  });
  held.catch(() => (here ? offer('应用已转到另一个标签页', () => undefined) : offer('应用已在另一个标签页中打开', go)));
}

function offer(text: string, go: () => void): void {
  const layer = h(
    'div',
    { className: 'elsewhere', role: 'alertdialog', 'aria-label': text },
    h('h1', {}, text),
    h('p', {}, '在这里继续，那边的页面会保留原样。'),
    h(
      'button',
      {
        type: 'button',
        className: 'primary',
        onclick: () =>
          hold({ steal: true }, async () => {
            // The other tab may have written files until this moment.
            await loadWritten();
            layer.remove();
            go();
          }),
      },
      '在这里继续',
    ),
  );
  $('#screen').append(layer);
}
