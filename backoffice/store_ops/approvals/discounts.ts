import type { ExtraDiscount } from './tables/discounts';
import { round } from '../../reports/figures';

/** The price before the discount. An agreed discount has lowered the prices on the bill; the old ones were whole yuan. */
export const priceBefore = ({ rate, outcome }: ExtraDiscount, price: number): number =>
  outcome === 'agreed' ? Math.round(price / rate) : price;

export const priceWith = ({ rate, outcome }: ExtraDiscount, price: number): number =>
  outcome === 'agreed' ? price : round(price * rate);
