import { $, h } from '../screen/dom';
import { edition } from '../app/edition';
import { loadWritten } from '../files/writable';

/**
 * The app runs in one tab of the browser at a time, as it does on a phone: two would overwrite each other's texts. The
 * tab that is left keeps its pages as they were, and can take over again. Answers when this tab may go on.
 */
export function beTheOnlyTab(): Promise<void> {
  // Browsers offer no locks to pages on an unsafe address; the app still runs there.
  if (!navigator.locks) return Promise.resolve();
  return new Promise((go) => hold({ ifAvailable: true }, go));
}

function hold(options: LockOptions, go: () => void): void {
  let here = false;
  const held = navigator.locks.request(`phone-${edition}`, options, (lock) => {
    // A page that is only being loaded anew leaves its lock within this time.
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
            // The other tab may have written until now.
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
