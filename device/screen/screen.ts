import type { DeviceFacts, Screen } from '../contract';
import { $, drawn } from './dom';

type Insets = ReturnType<DeviceFacts['safeArea']>;

/** The height of the status bar that is drawn over the app on a large screen. */
const statusBarPixels = 32;

let chosen: Insets | null = null;
let full = false;

export const setSafeArea = (insets: Insets | null): void => void (chosen = insets);

/** On a real phone the browser knows which parts of the screen are covered. */
export function safeArea(): Insets {
  if (chosen) return { ...chosen };
  if (drawn.matches) return { top: full ? 0 : statusBarPixels, right: 0, bottom: 0, left: 0 };
  const style = getComputedStyle(document.documentElement);
  const inset = (side: string) => parseFloat(style.getPropertyValue(`--inset-${side}`)) || 0;
  return { top: inset('top'), right: inset('right'), bottom: inset('bottom'), left: inset('left') };
}

let awake: WakeLockSentinel | null = null;

export const screen: Screen = {
  setStatusBar({ style, color }) {
    const status = $('#status');
    status.classList.toggle('light', style === 'light');
    status.style.background = color ?? '';
  },
  fullScreen(on) {
    full = on;
    $('#status').hidden = on;
  },
  orientation(to) {
    $('#phone').classList.toggle('landscape', to === 'landscape');
    // A browser turns the real screen only for pages in full-screen mode.
    const real = globalThis.screen.orientation as (ScreenOrientation & { lock?: (to: string) => Promise<void> }) | undefined;
    if (drawn.matches) return;
    if (to === 'auto') real?.unlock();
    else void real?.lock?.(to).catch(() => undefined);
  },
  keepOn(on) {
    void awake?.release();
    awake = null;
    if (on)
      void navigator.wakeLock?.request('screen').then(
        (lock) => (awake = lock),
        () => undefined,
      );
  },
};

/** Shows the time in the status bar. */
export function startClock(): void {
  const show = () => {
    $('#clock').textContent = new Date().toLocaleTimeString('zh-CN', { hour: '2-digit', minute: '2-digit', hour12: false });
  };
  show();
  setInterval(show, 10_000);
}
