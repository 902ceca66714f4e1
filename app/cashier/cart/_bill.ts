import { $, definePage, getPosBillID, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, text } from 'kit';
import { isPresale } from '../_mode';
import { askHeader, bill_id, callCheckout, depot_id, readLines, setBill } from '../_sale';
import { footer } from './_footer';
import { head } from './_head';
import { lines } from './_lines';
import { allSaved } from '../_saving';
import { seller } from './_seller';
import { forgetSettings, readSettings } from './_settings';
import { stock } from './_stock';

const { Pos } = VekApi;

let latest = 0;
let loading = Promise.resolve(false);
/** Says why the store's settings are not known; "" when they are. */
let settingsRead: Promise<string>;
let isReadingSettings = false;
/** No payment that this phone has begun stands open on the bill. A presale isn't asked about it before it is collected. */
let isPaymentDropped = isPresale;
/** The clerk has gone on to collect: a payment that stands open now is her customer's. */
let isCollecting = false;

/** The payment page keeps what it has begun. */
const isBegunHere = (id: string) => text(Vek.getJson(VekApi.storage('_pay_info_')), 'bill_id') === id;

/** Waits until the screen shows the bill with all that was changed. False when it could not be read. */
export async function isShown(): Promise<boolean> {
  await allSaved();
  return loading;
}

/** The store's open bill, or why it can't be shown. It is another one than before when a colleague has settled that. */
async function readBill(
  isNew: boolean,
  own: number,
): Promise<{ id: string; header: ServerRecord; goods: ServerRecord[] } | string> {
  const store = depot_id;
  let reason = '获取零售单号失败';
  const id = await getPosBillID(null, isNew, null, (msg) => (reason = msg));
  if (!id || store !== depot_id || own !== latest) return reason;
  const [header, goods, unset] = await Promise.all([
    askHeader(id),
    // Whoever looks at the cart has left the checkout. Releasing the bill may take back what was worked out there.
    callCheckout('CheckOutCancel', { bill_id: id, depot_id }).then(({ success, msg }) =>
      success && store === depot_id ? readLines(id) : msg || '取消收银失败',
    ),
    settingsRead,
  ]);
  if (typeof header === 'string') return header;
  // The server names the colleague who has the bill at the checkout.
  if (typeof goods === 'string') return goods;
  return unset || { id, header, goods };
}

/**
 * Who comes back from another page often has the cart refreshed twice. A phone sends only a few requests at a time: on a slow
 * line those for the bill itself would wait behind the many settings until they fail. So they go first, and the settings once.
 */
function readStore(): void {
  if (isReadingSettings) return;
  isReadingSettings = true;
  settingsRead = new Promise((resolve) => setTimeout(resolve))
    .then(() => Promise.all([readSettings(), footer.readButtons()]))
    .then(([failure]) => failure)
    .finally(() => (isReadingSettings = false));
}

async function load(isNew: boolean): Promise<boolean> {
  const own = ++latest;
  // The clerk may have left her payment open: paid, but with the sale refused.
  if (isCollecting && isBegunHere(bill_id)) isPaymentDropped = false;
  isCollecting = false;
  const saved = allSaved();
  await saved;
  if (own !== latest) return loading;
  VekApiUI.loader.show();
  const found = await readBill(isNew, own);
  // A newer load goes on from here.
  if (own !== latest) return loading;
  // What was changed meanwhile may be missing in the answer.
  if (saved !== allSaved()) return load(isNew);
  if (typeof found === 'string') {
    bill.showFailure(found);
    return false;
  }
  setBill(found.id, found.header);
  head.showHead();
  seller.showSeller();
  bill.showGoods(found.goods);
  void bill.dropPayment();
  return true;
}

/** The store's open bill, as the server has it. */
export const bill = definePage({
  /** Reads the store's settings anew, and the bill that is open now. */
  refresh(): Promise<boolean> {
    readStore();
    return (loading = load(true));
  },

  /** Reads the same bill again. */
  doRefresh: (): Promise<boolean> => (loading = load(false)),

  /** Reads everything anew for a person who has waited long enough: some answer of the former reading may never come. */
  readAgain(): Promise<boolean> {
    isReadingSettings = false;
    return bill.refresh();
  },

  /** Shows the lines, and soon what the stores have of them and what goes with them. */
  showGoods(records: ServerRecord[]) {
    lines.setStyles(records);
    footer.showButtons(true);
    VekApi.fire('billShown');
    void stock.getAllStocks();
  },

  showFailure(text: string) {
    lines.setStyles([]);
    draw('.styles', 'failed').find('span').text(text);
    $('.bill-head').addClass('dn');
    footer.showButtons(false);
  },

  /** The cart works for another store from now on. */
  forget() {
    forgetSettings();
    isPaymentDropped = isPresale;
  },

  retry() {
    // The footer would go on offering the former goods.
    bill.showFailure('');
    $('.styles').addClass('loading').empty();
    void bill.readAgain();
  },

  /**
   * Goods can't change while a payment that was broken off stands open, so it is cancelled. A colleague's customer may be about
   * to pay hers, and where nobody can say how it stands, ours may be paying at this moment: both are left alone.
   */
  async dropPayment() {
    if (isPaymentDropped) return;
    const own = bill_id;
    const { status, isKnown } = await Pos.checkPayExceptionStatus(own);
    if (!isKnown || own !== bill_id || isCollecting) return;
    if (status === 2) void VekApiUI.showToast('顾客已经付款，请继续结账');
    isPaymentDropped = status === 2 || !isBegunHere(own) || (await Pos.cancelWZF(own, null, depot_id)).success;
  },

  goCollecting() {
    isCollecting = true;
  },
});
