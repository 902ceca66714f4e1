import { Dates, VekApiUI } from 'core';
import { keptBills } from './keptBills';

/**
 * Payments that wait for the server's answer, one for each member or card. The phone keeps them under `name`, because the app
 * may end before the answer comes.
 */
export function pendingPayments(name: string) {
  const pending = keptBills<{ id: string; msg: string }>(name, (one) => one.id);
  return {
    /** Sends a payment that takes the money at once. `msg` is for the case that nobody learns what became of the payment. */
    async send<T>(id: string, msg: string, pay: () => Promise<T>): Promise<T> {
      pending.keep({ id, msg: `${Dates.format(new Date(), 'MM-dd HH:mm')} ${msg}` });
      const reply = await pay();
      pending.drop(id);
      return reply;
    },

    /** Tells the clerk about a payment without an answer. Otherwise she would ask the customer for the money again. */
    async tell(id: string): Promise<void> {
      const payment = pending.read().find((one) => one.id === id);
      if (!payment) return;
      pending.drop(id);
      await VekApiUI.alertPop({ msg: payment.msg, mustAnswer: true });
    },
  };
}
