/*
 * Drops the tab for everything, so the list starts with a real place.
 */
import { changePage } from 'core';
import type { page } from './articles_detail';

changePage<typeof page>({ firstTabs: [] });
