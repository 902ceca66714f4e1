import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { parameter } from '../../settings/services/parameters';

/** How the store rounds, by its setting: down, up, or not at all. Every other setting rounds half up. */
const ways: Record<string, (value: number) => number> = { 1: Math.floor, 2: Math.ceil, 3: (value) => value };

/** An amount, rounded as the store rounds the money that it receives: to whole cents at the finest. */
export function inCoins(db: Database, storeId: string, amount: number): number {
  const decimals = parameter(db, '5013', storeId);
  const scale = 10 ** (['0', '1'].includes(decimals) ? Number(decimals) : 2);
  const whole = ways[parameter(db, '5012', storeId)] ?? Math.round;
  return round(whole(round(amount * scale)) / scale);
}
