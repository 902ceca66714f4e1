import { changePage } from 'core';
import type { page } from './index';

/** In this edition gold is paid only for company notices. */
changePage<typeof page>({ readers: '阅读次数', hasReward: false });
