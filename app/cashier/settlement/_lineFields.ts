import type { ServerRecord } from 'core';
import { money, number } from 'kit';

/** What the row of a bill's line shows beside the line's own fields. */
export const lineFields = (line: ServerRecord) => ({
  price: money(number(line, 'BILLSUB_SPRICE')),
  rate: number(line, 'BILLSUB_RATE', 3),
  isGift: number(line, 'BILLSUB_FREE'),
});
