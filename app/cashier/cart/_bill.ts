import { $, definePage, getBillInfo, getPosBillID, VekApi, VekApiUI } from 'core';
import { isPresale } from '../_mode';
import { readHeader, readSettings, storeId } from './_facts';
import { footer } from './_footer';
import { head } from './_head';
import { lines } from './_lines';
import { allSaved } from './_saving';
import { stock } from './_stock';

const { Pos } = VekApi;

let latest = 0;
let isPaymentDropped = isPresale;

/** The store's open bill, as the server has it. */
export const bill = definePage({
  /** Reads the store's settings and the open bill anew. */
  async refresh() {
    const [isKnown] = await Promise.all([readSettings(), footer.readButtons()]);
    if (isKnown) await bill.load();
    else bill.showFailure('没有读到店铺的收银设置');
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
    const id = await getPosBillID(null, isNew);
    const found = id && (await bill.read(id));
    // A newer load goes on from here.
    if (load !== latest) return;
    // What was changed meanwhile may be missing in the answer.
    if (saved !== allSaved()) return bill.load(isNew);
    if (!found) return bill.showFailure('没有读到收银单');
    readHeader(id, found.header);
    lines.draw(found.lines);
    head.showHead();
    footer.showButtons();
    void stock.getAllStocks(id);
    void bill.dropPayment(id);
  },

  /** Undefined after a failure, which is shown. */
  async read(bill_id: string) {
    const header = getBillInfo(bill_id, null, storeId());
    // Whoever looks at the cart has left the checkout, and colleagues may change the bill again.
    const isReleased = Pos.cancelPos(bill_id, null, storeId());
    const found = await Pos.getBillSkus(bill_id, null, null, storeId());
    if (!found || !(await isReleased)) return undefined;
    const record = await header;
    return record && { header: record, lines: VekApi.isArray(found) ? found : [] };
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
  async dropPayment(bill_id: string) {
    if (isPaymentDropped) return;
    const { status, isKnown } = await Pos.checkPayExceptionStatus(bill_id);
    if (!isKnown) return;
    isPaymentDropped = true;
    if (status === 2) void VekApiUI.showToast('顾客已经付款，请继续结账');
    else await Pos.cancelWZF(bill_id, null, storeId());
  },
});
