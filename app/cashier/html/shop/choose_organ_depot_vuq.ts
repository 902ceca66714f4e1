import { basePage, changePage } from 'core';
import type { page } from './choose_organ_depot';

const base = basePage<typeof page>();

changePage<typeof page>({
  /** The store may ship the line itself. */
  filters: () => ({ ...base.filters(), allow_self: '1' }),
});
