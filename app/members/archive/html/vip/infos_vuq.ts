import { basePage, changePage } from 'core';
import type { page } from './infos';

const base = basePage<typeof page>();

/** This edition keeps no consumption archive. */
changePage<typeof page>({
  getTabs: () => base.getTabs().filter(({ frameName }) => frameName !== 'consumptionFrame'),
});
