import { changePage } from 'core';
import type { page } from './index';

changePage<typeof page>((base) => ({
  getTabItems: () => base.getTabItems().map((tab) => (tab.frameName === 'vipFrame' ? { ...tab, url: 'html/vip/vip_manage' } : tab)),
}));
