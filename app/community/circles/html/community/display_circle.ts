import { definePage, VekApiUI } from 'core';
import { displayCircle } from '../../_display';
import { feed } from '../../_posts';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    feed(displayCircle, ['最新', '最热', '我的']);
  },
});
