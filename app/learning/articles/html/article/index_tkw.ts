import { changePage } from 'core';
import type { page } from './index';

/** Here gold is paid for company notices alone. */
changePage<typeof page>({ readers: '阅读次数', hasReward: false });
