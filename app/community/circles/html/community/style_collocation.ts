import { definePage, VekApiUI } from 'core';
import { collocationCircle } from '../../_collocation';
import { feed } from '../../_posts';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    feed(collocationCircle, ['最新', '最好', '我的']);
  },
});
