import type { ServerRecord } from 'core';
import { figure, money, number, text } from 'kit';

/** What the row of a bill's line shows beside the line's own fields. */
export const lineFields = (line: ServerRecord) => ({
  price: money(number(line, 'BILLSUB_SPRICE')),
  rate: number(line, 'BILLSUB_RATE', 3),
  tagged: figure(text(line, 'XSUM')),
  settled: figure(text(line, 'SSUM')),
  isGift: number(line, 'BILLSUB_FREE'),
});
