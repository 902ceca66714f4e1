import { $, definePage, VekApiUI } from 'core';

/** Shows how much money the user would get back for a card. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.amount').text(device.page.params.TheJe ?? '');
  },
});
