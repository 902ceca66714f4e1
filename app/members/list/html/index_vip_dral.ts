import { changePage } from 'core';
import type { page } from './index_vip';

changePage<typeof page>((base) => ({
  getViews: () => base.getViews().filter(({ name }) => name !== '感动计划'),
}));
