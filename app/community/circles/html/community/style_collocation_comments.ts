import { definePage, VekApiUI } from 'core';
import { collocationCircle } from '../../_collocation';
import { detail } from '../../_posts';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    detail(collocationCircle, device.page.params.collocation);
  },
});
