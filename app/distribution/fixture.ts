/*
 * Gives the tests their common edition and the rows of a page's list.
 */
import type { Frame } from '@playwright/test';

export const edition = 'kqf';

export const rowsOf = (page: Frame) => page.locator('.list .row');
