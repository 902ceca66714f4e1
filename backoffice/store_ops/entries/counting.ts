import type { Bill } from '../../cashier/tables/selling';
import { figures, salesAmong, round } from '../../reports/figures';
import type { Ask } from '../../server/service';
import type { Entry } from '../../stores/tables/entries';

/** Three hours each from nine o'clock, by their codes; "0" is the time before. */
export const slotOf = (time: string): string => String(Math.max(0, Math.floor(Number(time.slice(11, 13)) / 3) - 2));

/** What the call's `timeType` takes: one slot, or with "0" the whole day. */
export const isInSlot = ({ text }: Ask, time: string): boolean => !Number(text('timeType')) || slotOf(time) === text('timeType');

export const enteredIn = (entries: Entry[]): number => entries.reduce((sum, { count }) => sum + count, 0);

/** Customers who bought something: a member counts once a day, and who brings it all back not at all. */
export function buyersIn(bills: Bill[]): number {
  const sales = salesAmong(bills).filter((bill) => figures([bill]).amount > 0);
  return new Set(sales.map(({ id, memberId, soldAt }) => (memberId ? `${memberId} ${soldAt.slice(0, 10)}` : id))).size;
}

/** How many of those who entered became buyers, in percent. */
export const conversionOf = (buyers: number, entered: number): number => (entered ? round((buyers * 100) / entered) : 0);
