// Presenter and viewer both have two pages: one that shows the picture over the whole screen, and a transparent one with the
// controls above it. The controls call the functions of the first page, which has the camera or the player.
import { $, type ServerRecord, VekApiUI } from 'core';
import { recordOf, text } from 'kit';

export const plan: ServerRecord = recordOf(device.page.params.live_info) ?? {};

export const wholeWindow = { x: 0, y: 0, w: 'auto', h: 'auto' } as const;

export const pause = (milliseconds: number): Promise<void> => new Promise((done) => setTimeout(done, milliseconds));

export function enterRoom(): void {
  // The status bar is hidden here, so its style stays as the list needs it afterwards.
  VekApiUI.initLayout({ initStatusBarStyle: false });
  VekApiUI.setKeyBack();
  device.screen.fullScreen(true);
  keepEdgesFree();
}

export function leaveRoom(): void {
  device.screen.fullScreen(false);
  device.screen.orientation('portrait');
}

export const openControls = (name: string): void =>
  VekApiUI.openPopover(`html/live/${name}`, name, { live_info: plan }, 0, 0, 'auto', 'auto');

/** Sets the text behind the picture. It is visible only while there is no picture. */
export const showNotice = (words: string): void => void $('.notice').text(words);

/** Keeps the controls away from the screen's notch and round corners, also after the phone was turned. */
function keepEdgesFree(): void {
  const keep = () => {
    const { top, right, bottom, left } = device.facts.safeArea();
    document.body.style.setProperty('--edges', [top, right, bottom, left].map((edge) => `${edge}px`).join(' '));
  };
  keep();
  addEventListener('resize', keep);
}

export function startControls(): void {
  VekApiUI.initLayout();
  keepEdgesFree();
  $('.title').text(text(plan, 'TITLE'));
}

/** Calls a function of the page below the controls. */
export const askPage = (name: string, value?: boolean) => VekApiUI.callFunction(device.page.window, '', name, value);

/** Switches one of the controls, and answers whether it is on now. */
export function flip(button: HTMLElement): boolean {
  const isOn = button.getAttribute('aria-pressed') !== 'true';
  button.setAttribute('aria-pressed', String(isOn));
  return isOn;
}
