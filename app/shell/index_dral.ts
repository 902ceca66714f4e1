import { changePage } from 'core';
import type { page } from './index';

changePage<typeof page>((base) => ({
  getTabItems: () => base.getTabItems().filter((tab) => tab.frameName !== 'msgFrame'),
}));
