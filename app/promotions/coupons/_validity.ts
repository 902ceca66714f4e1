import type { ServerRecord } from 'core';
import { text } from 'kit';

/** How long coupons are valid, by their `coupon_validate_type`: a number of days, up to a day, or between two days. */
type Validity = 'days' | 'deadline' | 'range';
const kinds: Record<string, Validity> = { 0: 'days', 1: 'deadline', 2: 'range' };

export const validityOf = (type: ServerRecord): Validity | undefined => kinds[text(type, 'coupon_validate_type')];

/** The day of a date field, without the time that the server adds. */
export const dayIn = (type: ServerRecord, name: string): string => text(type, name).split(' ')[0]!;
