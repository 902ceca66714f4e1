// A bill's last step: it goes out, or away. Nobody should do that twice, or go on filling a bill that has gone.
import { type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type LookUp, oneOrMany, request, save, text } from 'kit';
import type { Params } from './turns';

/** The store whose bill the page works on. It stays so when the person goes on in another one. */
const store = text(device.page.params, 'depot_id') || VekApi.getLoginUser().DEPARTID || '';

/** The list of a store's bills that are still to be done, as its page asks for it. */
export interface OpenBills {
  service: string;
  query: (asked: { depot_id: string; page: number; size: number; start: number; end: number }) => Params;
}

interface Step {
  p0670_id: string;
  service: string | ((params: Params) => Promise<RequestResult>);
  params: Params;
  confirm?: string;
  done?: string;
  failed: string;
  /** Without it the person has to look herself where a step has got no answer. */
  openBills?: OpenBills;
}

const size = 10;

/** Transfers that have not gone out. */
export const openTransfers: OpenBills = {
  service: 'B83D',
  query({ depot_id, start, end }) {
    const all = { style: '', begdate: '', enddate: '', bill_id: '', get_depot_id: -2 };
    return { depot_id, start, end, ...all };
  },
};

/** The answer's data says whether the bill has gone from the list. */
async function askWhetherGone({ service, query }: OpenBills, p0670_id: string): Promise<RequestResult<boolean>> {
  const isThis = (bill: ServerRecord) => text(bill, 'P0670_ID') === p0670_id;
  for (let page = 1; ; page++) {
    const result = await request(service, query({ depot_id: store, page, size, start: (page - 1) * size, end: page * size }));
    const bills = oneOrMany(result.data);
    const isFound = bills.some(isThis);
    if (!result.success || isFound || bills.length < size) return { ...result, data: result.success && !isFound };
  }
}

export const goneFrom = (openBills: OpenBills, p0670_id: string): LookUp => ({
  service: () => askWhetherGone(openBills, p0670_id),
  found: ({ data }) => data,
});

async function offerToLook(): Promise<void> {
  const msg = '没有收到答复，单据可能已经处理。请先到列表中核对，以免重复操作。';
  if (await VekApiUI.confirmPop({ msg, sureText: '去核对', cancelText: '留在这里' })) device.windows.close();
}

/** True when the step is made; the window closes then. So it does when the bill has gone by another's hand. */
export async function endBill({ p0670_id, openBills, failed, ...step }: Step): Promise<boolean> {
  const lookUp = openBills && goneFrom(openBills, p0670_id);
  let isRefused = false;
  const refuse = (reason: string) => {
    isRefused = true;
    return reason || failed;
  };
  const result = await save({ ...step, failed: refuse, lookUp, unsure: offerToLook, close: true });
  if (isRefused && openBills && (await askWhetherGone(openBills, p0670_id)).data) device.windows.close();
  return Boolean(result);
}
