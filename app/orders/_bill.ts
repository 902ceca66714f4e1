/*
 * Shows a retail bill that a page asks for by service and query. The answer passes through `ask`,
 * which checks that it has a head, then `headFields` prepares the single values, and the goods,
 * payments and clerks are drawn as lists. The page's own `loaded` comes last, when those lists are
 * drawn.
 */
import { $, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, money, number, record, recordOf, rowsOf, text, worded } from 'kit';
import markup from './_bill.html';
import type { Receiver } from './_couriers';
import { yuan } from './_goods';

const noBill = '获取零售单信息失败';

const partOf = (bill: unknown, name: string) => Vek.getVal(recordOf(bill), name, '1');
const headOf = (bill: unknown) => recordOf(partOf(bill, 'endanju'));

interface BillView {
  service: string;
  query: ServerRecord;
  /** More fields for the page's template "line". */
  lineFields: (line: ServerRecord) => ServerRecord;
  /** The person who gets the goods, if the page doesn't show that elsewhere. */
  receiverOf?: (head: ServerRecord) => Receiver;
  loaded?: (head: ServerRecord) => void;
}

function headFields(bill: ServerRecord, receiverOf: BillView['receiverOf']): ServerRecord {
  // `ask` replaces a bill without a head by null, which is why the head is taken for granted here.
  const head = headOf(bill)!;
  const { link_name = '', link_tel = '', link_addr = '' } = receiverOf?.(head) ?? {};
  // Adds up the same payments that are listed below the goods: 100 and 50.5 give 150.5, and no
  // payments give 0.
  const paid = rowsOf(partOf(bill, 'stylelist')).reduce((sum, payment) => sum + number(payment, 'pay_sums'), 0);
  return {
    ...head,
    order_fsums: yuan(head, 'order_fsums'),
    order_ssums: yuan(head, 'order_ssums'),
    order_nums: number(head, 'order_nums'),
    paid: money(paid),
    receiver: [link_name, link_tel].filter(Boolean).join(' '),
    receiverAddress: link_addr,
  };
}

/** Shows a bill in the page's `record`: its head, goods, payments and clerks. Without such a bill the window closes. */
export function showBill({ service, query, lineFields, receiverOf, loaded }: BillView): { reload(): Promise<void> } {
  $(document.body).append(markup);

  async function ask(params: ServerRecord): Promise<RequestResult> {
    const result = await worded(service, '查询单据明细信息失败')(params);
    // A failed answer is passed on as it is; only a successful one without a head counts as a
    // missing bill.
    if (!result.success || headOf(result.data)) return result;
    // The window closes after the message's promise has resolved, not at once.
    void VekApiUI.showToast(noBill).then(() => device.windows.close());
    return { ...result, data: null };
  }

  return record({
    service: ask,
    query,
    empty: noBill,
    fields: (bill) => headFields(bill, receiverOf),
    loaded(bill) {
      const rows = (name: string) => rowsOf(partOf(bill, name));
      draw('.goods', 'line', rows('clothinglist'), lineFields);
      draw('.payments', 'payment', rows('stylelist'), (payment) => ({ amount: yuan(payment, 'pay_sums') }));
      draw('.clerks', 'clerk', rows('clerklist'), (clerk) => ({ share: text(clerk, 'sale_percent').replace('%', '') }));
      loaded?.(headOf(bill)!);
    },
  });
}
