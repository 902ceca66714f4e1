import type { ExtraDiscount } from './tables/discounts';
import { round } from '../../reports/figures';

/** Once it was agreed, the prices on the bill are the lower ones, in whole yuan as those before. */
export const priceBefore = ({ rate, outcome }: ExtraDiscount, price: number): number =>
  outcome === 'agreed' ? Math.round(price / rate) : price;

export const priceWith = ({ rate, outcome }: ExtraDiscount, price: number): number =>
  outcome === 'agreed' ? price : round(price * rate);
