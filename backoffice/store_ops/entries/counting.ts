import type { Bill } from '../../cashier/tables/selling';
import { figures, salesAmong, round } from '../../reports/figures';
import type { Ask } from '../../server/service';
import type { Entry } from '../../stores/tables/entries';

/** The code of a time's slot. Slots are three hours long and begin at nine o'clock; "0" is the time before that. */
export const slotOf = (time: string): string => String(Math.max(0, Math.floor(Number(time.slice(11, 13)) / 3) - 2));

/** Whether a time is in the slot that the call asks for with `timeType`. "0" asks for the whole day. */
export const isInSlot = ({ text }: Ask, time: string): boolean => !Number(text('timeType')) || slotOf(time) === text('timeType');

export const enteredIn = (entries: Entry[]): number => entries.reduce((sum, { count }) => sum + count, 0);

/** The number of buyers. A member counts once a day. Customers who have returned everything don't count. */
export function buyersIn(bills: Bill[]): number {
  const sales = salesAmong(bills).filter((bill) => figures([bill]).amount > 0);
  return new Set(sales.map(({ id, memberId, soldAt }) => (memberId ? `${memberId} ${soldAt.slice(0, 10)}` : id))).size;
}

/** The customers who bought something, in percent of those who entered. */
export const conversionOf = (buyers: number, entered: number): number => (entered ? round((buyers * 100) / entered) : 0);
