/*
 * Renames the search page's button and its "sort" group of criteria.
 */
import { changePage } from 'core';
import type { page } from './style_search';

changePage<typeof page>({ buttonText: () => '搜索', sortTitle: () => '类别' });
