import { definePage, VekApiUI } from 'core';
import { displayCircle } from '../../_display';
import { detail } from '../../_posts';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    detail(displayCircle, device.page.params.display);
  },
});
