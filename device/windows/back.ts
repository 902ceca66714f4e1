import { hears, raise } from './events';
import { topLayer } from '../screen/layers';
import { closeWindow, topWindow } from './windows';

/**
 * Handles the browser's back button, Escape and the phone's back key. If the phone shows something over the app, that
 * is closed. Otherwise the event goes to the topmost page of the top window that listens for it.
 */
export function goBack(): void {
  const layer = topLayer();
  if (layer) return layer.back();
  const window = topWindow();
  if (!window) return;
  const listening = window
    .views()
    .filter((view) => hears('keyback', [view]))
    .at(-1);
  if (listening) raise('keyback', [listening]);
  else closeWindow(window.name);
}

export const onEscape = (event: KeyboardEvent): void => {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
  event.preventDefault();
  goBack();
};

/**
 * Keeps one step in the browser's history, so that the back button doesn't leave the page. After each use the page goes
 * forward to that step again, because the browser would ignore a new step until the next tap.
 */
export function holdHistory(): void {
  if (history.state !== 'phone') history.pushState('phone', '');
  addEventListener('popstate', () => {
    if (history.state === 'phone') return;
    history.forward();
    goBack();
  });
}
