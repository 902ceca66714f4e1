import { $, definePage, getPosBillID, VekApi, VekApiUI } from 'core';
import { isPresale } from '../_mode';
import { bill_id, callByCode, depot_id, setBill } from '../_sale';
import { footer } from './_footer';
import { head } from './_head';
import { lines } from './_lines';
import { allSaved } from './_saving';
import { readSettings } from './_settings';
import { stock } from './_stock';

const { Pos } = VekApi;

let latest = 0;
let isReady: Promise<boolean>;
let isPaymentDropped = isPresale;

/** The store's open bill, as the server has it. */
export const bill = definePage({
  /** Reads the store's settings and the open bill anew. */
  refresh() {
    isReady = Promise.all([readSettings(), footer.readButtons()]).then(([isKnown]) => isKnown);
    return bill.load();
  },

  /**
   * Shows the bill that is open now. It may be another one than before, for colleagues settle the store's bill as well;
   * without `isNew` it is still the same.
   */
  async load(isNew = true): Promise<void> {
    const load = ++latest;
    const saved = allSaved();
    await saved;
    if (load !== latest) return;
    VekApiUI.loader.show();
    const id = await getPosBillID(null, isNew);
    const found = id ? await bill.read(id) : undefined;
    const isKnown = await isReady;
    // A newer load goes on from here.
    if (load !== latest) return;
    // What was changed meanwhile may be missing in the answer.
    if (saved !== allSaved()) return bill.load(isNew);
    if (!id || !found || !isKnown) return bill.showFailure(found ? '没有读到店铺的收银设置' : '没有读到收银单');
    setBill(id, found.header);
    lines.draw(found.lines);
    head.showHead();
    footer.showButtons();
    void stock.getAllStocks();
    void bill.dropPayment();
  },

  /** Undefined after a failure, which is shown. */
  async read(id: string) {
    const [header, goods, isReleased] = await Promise.all([
      callByCode('B484', { bill_id: id }),
      callByCode('B475', { bill_id: id }),
      // Whoever looks at the cart has left the checkout, and colleagues may change the bill again.
      Pos.cancelPos(id, null, depot_id),
    ]);
    const failed = [header, goods].find(({ success }) => !success);
    if (failed) void VekApiUI.showToast(failed.msg);
    if (failed || !isReleased) return undefined;
    return { header: header.data, lines: Array.isArray(goods.data) ? goods.data : [] };
  },

  showFailure(text: string) {
    lines.draw([]);
    $('.styles').html(VekApiUI.getTemplateByID('failed')).find('span').text(text);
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
