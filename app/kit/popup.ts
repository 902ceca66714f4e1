import { $, VekApiUI } from 'core';
import { isSending } from './changes';

const fadingMilliseconds = 120;
let hasEnded = false;
let giveUp: () => void = close;

/** Fades the pop-up out and closes it. */
export function close(): void {
  if (hasEnded) return;
  hasEnded = true;
  $(document.body).addClass('leaving');
  setTimeout(() => device.windows.closeFrame(), fadingMilliseconds);
}

/** A tap on the mask, outside the sheet or menu, cancels the pop-up. */
export function leave(_record: unknown, mask: HTMLElement, event: Event): void {
  if (event.target === mask) giveUp();
}

/** Answers the page that opened the pop-up, and closes the pop-up. A second tap while the pop-up fades has no effect. */
export function answer(data: unknown): void {
  if (hasEnded) return;
  VekApiUI.answer(data);
  close();
}

/**
 * A pop-up page calls this from its `ready`. Escape and the phone's back key then do what `cancel` does, and the
 * keyboard works in the pop-up and no longer in the page below.
 */
export function open(cancel: () => void = close): void {
  giveUp = () => void (isSending() ? VekApiUI.showToast('正在提交，请稍候') : cancel());
  VekApiUI.initLayout();
  VekApiUI.setKeyBack(giveUp);
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.isComposing) return;
    // Otherwise the phone would treat Escape as its back key, which the window below hears too.
    event.preventDefault();
    giveUp();
  });
  // A drawer is still outside the screen, and an iPhone would push the whole app aside to show it.
  $('[role="dialog"]')[0]?.focus({ preventScroll: true });
}
