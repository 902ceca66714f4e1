import { $ } from './dom';
import { raise } from '../windows/events';
import { closeAll, openWindow, openWindows } from '../windows/windows';

/** Whether the user sees the app, and not the phone's home screen or another tab of the browser. */
let here = true;
let atHome = false;

function settle(): void {
  const now = !atHome && !document.hidden;
  if (now === here) return;
  here = now;
  raise(now ? 'resume' : 'pause', null);
}

export const inFront = (): boolean => here;

export function goHome(): void {
  atHome = true;
  $('#screen').classList.add('at-home');
  settle();
}

/** Opens the app from the home screen: as the user left it, or from the start if it was closed. */
export function openApp(): void {
  atHome = false;
  $('#screen').classList.remove('at-home');
  if (!openWindows().length) startApp();
  settle();
}

export const startApp = (): void => openWindow({ name: 'root', url: 'widget://root.html', transition: 'none' });

export function closeApp(): void {
  closeAll();
  goHome();
}

export function restartApp(): void {
  closeAll();
  startApp();
}

document.addEventListener('visibilitychange', settle);
