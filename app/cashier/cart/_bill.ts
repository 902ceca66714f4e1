import { $, definePage, getPosBillID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw } from 'kit';
import { isPresale } from '../_mode';
import { bill_id, callByCode, depot_id, readLines, setBill } from '../_sale';
import { footer } from './_footer';
import { head } from './_head';
import { showBillChoices } from './_later';
import { lines } from './_lines';
import { allSaved } from './_saving';
import { readSettings } from './_settings';
import { stock } from './_stock';

const { Pos } = VekApi;

let latest = 0;
let loading = Promise.resolve(false);
/** Says why the store's settings are not known; "" when they are. */
let settingsRead: Promise<string>;
let isPaymentDropped = isPresale;

/** Waits until the screen shows the bill with all that was changed. False when it could not be read. */
export async function isShown(): Promise<boolean> {
  await allSaved();
  return loading;
}

/** The store's open bill, or why it can't be shown. It is another one than before when a colleague has settled that. */
async function readBill(isNew: boolean): Promise<{ id: string; header: ServerRecord; goods: ServerRecord[] } | string> {
  const id = await getPosBillID(null, isNew);
  if (!id) return '获取零售单号失败';
  const [header, goods, isReleased, unset] = await Promise.all([
    callByCode('B484', { depot_id, bill_id: id }),
    readLines(id),
    // Whoever looks at the cart has left the checkout, and colleagues may change the bill again.
    Pos.cancelPos(id, null, depot_id),
    settingsRead,
  ]);
  if (!header.success) return header.msg || '获取零售单信息失败';
  if (typeof goods === 'string') return goods;
  return unset || (isReleased ? { id, header: header.data, goods } : '取消收银失败');
}

async function load(isNew: boolean): Promise<boolean> {
  const own = ++latest;
  const saved = allSaved();
  await saved;
  if (own !== latest) return loading;
  VekApiUI.loader.show();
  const found = await readBill(isNew);
  // A newer load goes on from here.
  if (own !== latest) return loading;
  // What was changed meanwhile may be missing in the answer.
  if (saved !== allSaved()) return load(isNew);
  if (typeof found === 'string') {
    bill.showFailure(found);
    return false;
  }
  setBill(found.id, found.header);
  lines.setStyles(found.goods);
  head.showHead();
  footer.showButtons();
  void showBillChoices();
  void stock.getAllStocks();
  void bill.dropPayment();
  return true;
}

/** The store's open bill, as the server has it. */
export const bill = definePage({
  /** Reads the store's settings anew, and the bill that is open now. */
  refresh(): Promise<boolean> {
    settingsRead = Promise.all([readSettings(), footer.readButtons()]).then(([failure]) => failure);
    return (loading = load(true));
  },

  /** Reads the same bill again. */
  doRefresh: (): Promise<boolean> => (loading = load(false)),

  showFailure(text: string) {
    lines.setStyles([]);
    draw('.styles', 'failed').find('span').text(text);
    $('.bill-head').addClass('dn');
    footer.showButtons();
  },

  retry() {
    $('.styles').addClass('loading').empty();
    void bill.refresh();
  },

  /**
   * Goods can't change while a payment that was broken off stands open, so it is cancelled, once. Where nobody can say
   * how it stands, the customer may be paying at this moment: nothing is done, and the next load asks again.
   */
  async dropPayment() {
    if (isPaymentDropped) return;
    const { status, isKnown } = await Pos.checkPayExceptionStatus(bill_id);
    if (!isKnown) return;
    isPaymentDropped = true;
    if (status === 2) void VekApiUI.showToast('顾客已经付款，请继续结账');
    else await Pos.cancelWZF(bill_id, null, depot_id);
  },
});
