import { $, basePage, changePage, VekApiUI } from 'core';
import type { page } from './list';

const base = basePage<typeof page>();

/** In this edition clerks register themselves, and their records can't be changed here. */
changePage<typeof page>({
  doPageInit() {
    const first = String(device.page.params.type);
    $('.tabs').createVekTab({
      borderBottom: false,
      tabs: [
        { name: '在职导购', attr: { type: '0' }, isActive: first !== '1' },
        { name: '离职导购', attr: { type: '1' }, isActive: first === '1' },
      ],
      onTabClick: (tab) => base.getClerks($(tab).attr('type')!),
    });
  },

  isEditable: () => false,

  onRightBtnClick() {
    VekApiUI.openWindow('base', 'storeApplyRecord', { title: '调店申请记录', content: 'html/user/store_confirm', type: 0 });
  },
});
