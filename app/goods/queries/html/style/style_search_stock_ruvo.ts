/*
 * Replaces the mode text of searches that aren't by SKU.
 */
import { changePage } from 'core';
import type { page } from './style_search_stock';

changePage<typeof page>({ modeText: () => '搜索' });
