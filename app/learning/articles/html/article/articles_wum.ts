/*
 * Shows groups as tiles and keeps the newest articles.
 */
import { changePage } from 'core';
import type { page } from './articles';

changePage<typeof page>({ kind: 'fashion_group' });
