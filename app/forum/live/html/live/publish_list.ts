import { definePage, VekApiUI } from 'core';

/** For developers: shows the controls of a broadcast without camera or player. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.openControls();
  },

  openControls() {
    const isPublisher = String(device.page.params.publish_type) === '1';
    const [name, title, content] = isPublisher
      ? ['publicVideo', '直播发布', 'html/live/publish_mask']
      : ['playVideo', '直播播放', 'html/live/play_mask'];
    VekApiUI.openWindow('base', name, { title, content });
  },
});
