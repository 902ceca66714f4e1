/*
 * Swaps the check before adding a plan for one that adds at once.
 */
import { changePage } from 'core';
import type { page } from './insert';

changePage<typeof page>({ checkCanAddPlan: async (add) => add() });
