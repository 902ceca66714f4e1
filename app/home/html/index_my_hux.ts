import { definePage, VekApiUI } from 'core';

/** This edition's home tab has nothing but the way to the person centre. */
definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onBtnClick() {
    VekApiUI.openWindow('base', 'hux_person_center', { title: '个人资料', content: 'html/hux/person/person_center' });
  },
});
