/*
 * Takes one view, found by its name, out of the member tab.
 */
import { basePage, changePage } from 'core';
import type { page } from './index_vip';

const base = basePage<typeof page>();

changePage<typeof base>({
  getViews: () => base.getViews().filter(({ name }) => name !== '感动计划'),
});
