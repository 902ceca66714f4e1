import { $, basePage, changePage, VekApiUI } from 'core';
import type { page } from './add';

const base = basePage<typeof page>();

/** In this edition a record must say what was done; its remark is not enough. */
changePage<typeof page>({
  ready() {
    base.ready();
    $('.content').parent().addClass('must');
  },

  title: () => '维护方式',
  question: () => '确定提交维护记录吗？',
  textField: () => 'wh_content',

  isComplete(text) {
    if (!text.trim()) void VekApiUI.showToast('请输入维护内容');
    return text.trim() !== '';
  },
});
