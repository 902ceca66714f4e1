import { $, definePage } from 'core';
import { askPage, flip, pause, startControls } from '../../_room';

/** The presenter's controls, over the picture of `publish`. */
export const page = definePage({
  async ready() {
    startControls();
    await pause(2000);
    const { data: isOnAir } = await askPage('startPushVideo');
    // A toast is soon gone, and who talks to nobody has to know it.
    $('.kind')
      .text(isOnAir ? '直播中' : '未开播')
      .toggleClass('idle', !isOnAir);
  },

  close: () => askPage('onKeyBack'),
  switchCamera: () => askPage('switchCamera'),
  setScreen: () => askPage('setScreen'),
  mute: (_plan: unknown, button: HTMLElement) => askPage('setMute', flip(button)),
  beautify: (_plan: unknown, button: HTMLElement) => askPage('setBeautyOn', flip(button)),
});
