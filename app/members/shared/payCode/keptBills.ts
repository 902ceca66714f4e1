// The phone keeps these bills until their money is where it belongs. A customer may pay a QR code after the clerk has left its
// page, and the app may end before the last step.
import { Dates, type RequestResult, Vek, VekApi } from 'core';
import { recordOf, text } from 'kit';

/** The age up to which a customer may still pay a QR code. */
const codeMilliseconds = 24 * 60 * 60 * 1000;

/** Keeps one record for each bill, in the phone's store under `name`. */
export function keptBills<T>(name: string, billOf: (kept: T) => string) {
  const read = (): T[] => {
    const kept = Vek.getJson(VekApi.storage(name));
    return Array.isArray(kept) ? kept : [];
  };
  /** Replaces the record that was kept for the bill, if there is one. */
  const put = (bill_id: string, ...kept: T[]) =>
    void VekApi.storage(name, JSON.stringify([...read().filter((one) => billOf(one) !== bill_id), ...kept]));
  return { read, keep: (kept: T) => put(billOf(kept), kept), drop: (bill_id: string) => put(bill_id) };
}

/** What became of a QR code that was shown at `shownAt`. The first argument is the answer about its bill. */
export function codeState({ success, data }: RequestResult, shownAt: string): 'paid' | 'open' | 'over' {
  if (success && text(recordOf(data), 'transaction_id')) return 'paid';
  const age = Date.now() - (Dates.getDate(shownAt)?.getTime() ?? 0);
  // Without an answer about the bill, the phone waits longer. But the payment channel may know nothing of a code that ran out
  // long ago.
  return age > codeMilliseconds * (success ? 1 : 30) ? 'over' : 'open';
}
