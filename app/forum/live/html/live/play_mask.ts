/*
 * Asks the player to start one second after the controls appear, and hands taps on close and mute
 * to the page with the picture.
 */
import { $, definePage } from 'core';
import { text } from 'kit';
import { askPage, flip, pause, plan, startControls } from '../../_room';

/** The viewer's controls, over the picture of `play`. */
export const page = definePage({
  async ready() {
    startControls();
    if (text(plan, 'PLAYBACK_URL')) $('.kind').text('回放');
    await pause(1000);
    void askPage('startPlayVideo');
  },

  close: () => askPage('onKeyBack'),
  mute: (_plan: unknown, button: HTMLElement) => askPage('setMute', flip(button)),
});
