import { basePage, changePage } from 'core';
import type { page } from './vip_fenpei';

const base = basePage<typeof page>();

/** In this edition clerks can't apply for members. */
changePage<typeof page>({ getVipTabs: () => base.getVipTabs().slice(0, 2) });
