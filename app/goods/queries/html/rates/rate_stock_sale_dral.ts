import { changePage } from 'core';
import type { page } from './rate_stock_sale';

// In this edition only goods with its own codes count.
changePage<typeof page>({ summaryKeys: () => ({ data_type: '1' }) });
