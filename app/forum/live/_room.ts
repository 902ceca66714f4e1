// Presenter and viewer have the same room: a page that shows the picture over the whole screen, and over it a see-through
// page with the controls. The controls ask the first page, which alone has the camera or the player.
import { $, type ServerRecord, VekApiUI } from 'core';
import { recordOf, text } from 'kit';

export const plan: ServerRecord = recordOf(device.page.params.live_info) ?? {};

export const wholeWindow = { x: 0, y: 0, w: 'auto', h: 'auto' } as const;

export const pause = (time: number): Promise<void> => new Promise((done) => setTimeout(done, time));

export function enterRoom(): void {
  // The bar is hidden here, and is to look as before when the list comes back.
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

/** What lies behind the picture, and shows while there is none. */
export const showNotice = (words: string): void => void $('.notice').text(words);

/** The controls lie beside what the screen's shape covers, however it is turned. */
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

/** Lets the page below the controls do something. */
export const askPage = (name: string, value?: boolean) => VekApiUI.callFunction(device.page.window, '', name, value);

/** Flips a switch among the controls, and answers whether it is on now. */
export function flip(button: HTMLElement): boolean {
  const isOn = button.getAttribute('aria-pressed') !== 'true';
  button.setAttribute('aria-pressed', String(isOn));
  return isOn;
}
