import type { ServerRecord } from 'core';
import { number, text } from 'kit';

/** How a change of the balance is shown, in its row and on its page. */
export function changeOf(record: ServerRecord) {
  const isTaken = number(record, 'CHANGE_AMOUNT') < 0;
  const amount = text(record, 'CHANGE_AMOUNT');
  return {
    change_amount: isTaken || !amount ? amount : `+${amount}`,
    PURSE_TEXT: isTaken ? '订单支付' : '订单退款',
    FzColor: isTaken ? 'sp-ye-red' : '',
  };
}
