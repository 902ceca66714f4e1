/*
 * Lists five fixed entries, all of type '1', through the page's `tmpl` template.
 */
import { $, createRows, definePage, VekApiUI } from 'core';

definePage({
  ready() {
    VekApiUI.initLayout();
    const entries = ['我的业绩', '我的店铺', '我的消息', '我的待办', '我的申请'].map((name) => ({ name, type: '1' }));
    $('#menus-list').append(createRows(VekApiUI.getTemplateByID('tmpl'), entries));
  },
});
