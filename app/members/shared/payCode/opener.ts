import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

/** A payment that has been made: its bill, and the number that the payment channel gave it. */
export interface Paid {
  bill_id: string;
  transaction_id: string;
}

/** Shown when nobody knows whether a customer has paid. */
export const noResult = '没有收到支付结果，顾客可能已经付款。请先与顾客核对，再决定是否重新收款。';

export const paidOf = (reply: unknown): Paid => ({
  bill_id: text(reply, 'bill_id'),
  transaction_id: text(reply, 'transaction_id'),
});

/**
 * Opens a page that shows `payCodeScreen`, and closes it when the money has come. Undefined when the clerk left the page without
 * a payment.
 */
export async function collectByCode(
  page: { window: string; content: string; eventName: string },
  payinfos: ServerRecord,
): Promise<Paid | undefined> {
  const { window: name, content, eventName } = page;
  const params = { title: '付款', content, payinfos, pay_type: payinfos.PAY_TYPE };
  const reply = await VekApiUI.ask({ url: 'base', inWindow: true, name, eventName, params });
  if (!reply) return undefined;
  device.windows.close(name);
  return paidOf(reply);
}
