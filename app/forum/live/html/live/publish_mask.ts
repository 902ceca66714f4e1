import { $, definePage } from 'core';
import { askPage, flip, pause, startControls } from '../../_room';

/** The presenter's controls, above the picture of `publish`. */
export const page = definePage({
  async ready() {
    startControls();
    await pause(2000);
    const { data: isOnAir } = await askPage('startPushVideo');
    // A toast would disappear too soon: the presenter has to know if nobody can see the broadcast.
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
