import { basePage, changePage } from 'core';
import type { page } from './index';

const base = basePage<typeof page>();

changePage<typeof base>({
  getTabItems: () => base.getTabItems().map((tab) => (tab.frameName === 'vipFrame' ? { ...tab, url: 'html/vip/vip_manage' } : tab)),
});
