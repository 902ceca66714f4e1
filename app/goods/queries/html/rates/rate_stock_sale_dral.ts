import { changePage } from 'core';
import type { page } from './rate_stock_sale';

// Only the goods count whose codes are this edition's own.
changePage<typeof page>({ summaryKeys: () => ({ data_type: '1' }) });
