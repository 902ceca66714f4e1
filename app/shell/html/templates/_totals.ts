import { $, Vek } from 'core';
import { money } from 'kit';

/** Changes the totals of a cart. A value that is no number leaves the total as it is. */
export function changeTotal(quantity: number | string, amount: number | string): void {
  if (Vek.isNumber(quantity)) $('.foot_nums').text(Vek.getFloatValue(quantity)).attr('nums', quantity);
  if (Vek.isNumber(amount)) $('.foot_sums').text(money(amount)).attr('sums', amount);
}

export const resetTotal = (): void => changeTotal(0, 0);
