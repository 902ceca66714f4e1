import { basePage, changePage } from 'core';
import type { memberTabs } from '../../_tabs';

const base = basePage<typeof memberTabs>();

/** These stores sell tea. */
changePage<typeof base>({
  getTabNames: () => base.getTabNames().map((name) => (name === '衣橱' ? '茶柜' : name)),
});
