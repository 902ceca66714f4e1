import type { ServerRecord } from 'core';
import { text } from 'kit';

/** How the coupons of a type are limited in time, by `coupon_validate_type`. */
type Validity = 'days' | 'deadline' | 'range';
const kinds: Record<string, Validity> = { 0: 'days', 1: 'deadline', 2: 'range' };

export const validityOf = (type: ServerRecord): Validity | undefined => kinds[text(type, 'coupon_validate_type')];

/** The server adds a time to a day. */
export const dayIn = (type: ServerRecord, name: string): string => text(type, name).split(' ')[0]!;
