import { basePage, changePage } from 'core';
import type { page } from './index';

const base = basePage<typeof page>();

changePage<typeof base>({
  getTabItems: () => base.getTabItems().filter((tab) => tab.frameName !== 'msgFrame'),
});
