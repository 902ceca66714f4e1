import type { RequestResult, ServerRecord } from 'core';
import { recordOf, text } from 'kit';

/** The bills of the QR codes that were shown. The customer can pay any of them, even after a newer code has taken its place. */
export function issuedBills(
  check: (bill_id: string) => Promise<RequestResult>,
  pauseMilliseconds: number,
  onPaid: (reply: ServerRecord) => void,
) {
  const bills = new Set<string>();
  /** There is only one poll for each bill: its timer, or the request that is on its way. */
  const polls = new Map<string, { timer?: number }>();

  /** Asks whether a bill is paid. False without an answer; the server may answer an unpaid bill as a failure. */
  async function checkPay(bill_id: string): Promise<boolean> {
    const { unanswered, data } = await check(bill_id);
    const reply = recordOf(data);
    if (text(reply, 'transaction_id')) onPaid({ bill_id, ...reply });
    return !unanswered;
  }

  async function poll(bill_id: string): Promise<void> {
    const own: { timer?: number } = {};
    polls.set(bill_id, own);
    await checkPay(bill_id);
    if (polls.get(bill_id) === own) own.timer = window.setTimeout(() => void poll(bill_id), pauseMilliseconds);
  }

  return {
    add: (bill_id: string) => void bills.add(bill_id),
    isEmpty: () => !bills.size,

    startPolling() {
      for (const bill_id of bills) if (!polls.has(bill_id)) void poll(bill_id);
    },

    stopPolling() {
      for (const { timer } of polls.values()) clearTimeout(timer);
      polls.clear();
    },

    /** Asks about all bills now. False when the state of any bill stays unknown. */
    checkAll: async (): Promise<boolean> => (await Promise.all([...bills].map(checkPay))).every(Boolean),
  };
}
