import { hears, raise } from './events';
import { topLayer } from '../screen/layers';
import { closeWindow, topWindow } from './windows';

/**
 * The one road back: the browser's back button, Escape and the phone's back key all come here. What the phone shows
 * over the app closes first; then the topmost page of the top window that listens answers the key.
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
 * The browser's back button leaves a page, so there is always one step of history for it to take. Stepping forward
 * again keeps that step: a new one would not count until the next tap.
 */
export function holdHistory(): void {
  if (history.state !== 'phone') history.pushState('phone', '');
  addEventListener('popstate', () => {
    if (history.state === 'phone') return;
    history.forward();
    goBack();
  });
}
