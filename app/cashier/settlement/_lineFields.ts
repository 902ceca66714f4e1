import type { ServerRecord } from 'core';
import { figure, number } from 'kit';

/** What the row of a bill's line shows beside the line's own fields. */
export const lineFields = (line: ServerRecord) => ({
  price: figure(number(line, 'BILLSUB_SPRICE')),
  rate: number(line, 'BILLSUB_RATE', 3),
  isGift: number(line, 'BILLSUB_FREE'),
});
