import { $, definePage, VekApiUI } from 'core';

/** What would come back for a card. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.amount').text(device.page.params.TheJe ?? '');
  },
});
