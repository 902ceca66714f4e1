/*
 * Checks that the report text gives each clerk of a shared sale a bill count and a piece count
 * above zero.
 */
import { expect, test } from '@playwright/test';
import { createBackoffice } from '../..';
import { reportWriter } from './writing';

test('a sale that two clerks have shared is a whole one in the report of each', () => {
  const { db } = createBackoffice();
  const shared = db.bills.filter(({ clerkShares, type }) => clerkShares.length > 1 && type === 18).slice(0, 20);
  // Without this, an empty selection would pass, as the loops would check nothing.
  expect(shared.length).toBeGreaterThan(0);
  const write = reportWriter(db);
  for (const { clerkShares, soldAt } of shared)
    for (const { clerkId } of clerkShares)
      expect(write(clerkId, soldAt.slice(0, 10))).toMatch(/销售单数：[1-9]\d*单，[1-9]\d*件/);
});
