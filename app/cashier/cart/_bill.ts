import { $, definePage, getPosBillID, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw } from 'kit';
import { passes } from '../_checks';
import { isPresale } from '../_mode';
import { askHeader, bill_id, callCheckout, depot_id, isBegunHere, readLines, setBill } from '../_sale';
import { footer } from './_footer';
import { gift } from './_gift';
import { head } from './_head';
import { allLines, lines } from './_lines';
import { allSaved } from '../_saving';
import { seller } from './_seller';
import { forgetSettings, readSettings, settings } from './_settings';
import { stock } from './_stock';

const { Pos } = VekApi;

/** The number of the latest load. An earlier one stops when it notices, and answers what the latest one does. */
let lastLoad = 0;
let loading = Promise.resolve(false);
/** Says why nobody knows how the store credits its clerks; "" when that is known. */
let creditRead: Promise<string>;
let isReadingSettings = false;
/** Whether the bill has no open payment that this phone has begun. A presale is checked only after a visit to the checkout. */
let isPaymentDropped = isPresale;
/** The clerk has gone on to the checkout, so an open payment is one that her customer is making. */
let isCollecting = false;

/** Waits until the screen shows the bill with all changes. False when the bill could not be read. */
export async function isShown(): Promise<boolean> {
  await allSaved();
  return loading;
}

/** The store's open bill, or why it can't be shown. After a colleague has settled the former bill, it is a new one. */
async function readBill(
  isNew: boolean,
  own: number,
): Promise<{ id: string; header: ServerRecord; goods: ServerRecord[] } | string> {
  const store = depot_id;
  let reason = '获取零售单号失败';
  const id = await getPosBillID(null, isNew, null, (msg) => (reason = msg));
  if (!id || store !== depot_id || own !== lastLoad) return reason;
  const [header, goods, unset] = await Promise.all([
    askHeader(id),
    // A clerk who sees the cart has left the checkout, so the bill is released. That may undo what the checkout has calculated,
    // so the lines are read afterwards.
    callCheckout('CheckOutCancel', { bill_id: id, depot_id }).then(({ success, msg }) =>
      success && store === depot_id ? readLines(id) : msg || '取消收银失败',
    ),
    'clerkSplit' in settings ? '' : creditRead,
  ]);
  if (typeof header === 'string') return header;
  // If a colleague has the bill at the checkout, this message names her.
  if (typeof goods === 'string') return goods;
  return unset || { id, header, goods };
}

/**
 * Reads the store's settings, but not twice at once: a return from another page often refreshes the cart twice. A phone sends
 * only a few requests at a time, and on a slow line the requests for the bill would wait behind the many settings until they
 * fail. So the bill's requests go first.
 */
function readStore(): void {
  if (isReadingSettings) return;
  isReadingSettings = true;
  const former = JSON.stringify(settings);
  const asked = new Promise((resolve) => setTimeout(resolve)).then(readSettings);
  creditRead = asked.then(([credit]) => credit!);
  void asked.then(async (answers) => {
    const [[, ...unknown]] = await Promise.all([Promise.all(answers), footer.readButtons()]);
    isReadingSettings = false;
    // These answers may come later than the bill.
    if (JSON.stringify(settings) !== former) bill.showSettings();
    footer.showButtons();
    passes(...unknown);
  });
}

async function load(isNew: boolean): Promise<boolean> {
  const own = ++lastLoad;
  // The clerk may have left a payment open: the customer has paid, but the server has refused the sale.
  if (isCollecting && isBegunHere(bill_id)) isPaymentDropped = false;
  isCollecting = false;
  const saved = allSaved();
  await saved;
  if (own !== lastLoad) return loading;
  VekApiUI.loader.show();
  const found = await readBill(isNew, own);
  // A newer load goes on from here.
  if (own !== lastLoad) return loading;
  // Changes that were made meanwhile may be missing in the answer.
  if (saved !== allSaved()) return load(isNew);
  if (typeof found === 'string') {
    bill.showFailure(found);
    return false;
  }
  // The next customer gets no gift that was meant for this one.
  if (bill_id && found.id !== bill_id) gift.onSetBillFree(false);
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

  /** Reads everything anew when the clerk is tired of waiting: an answer to the former requests may never come. */
  readAgain(): Promise<boolean> {
    isReadingSettings = false;
    return bill.refresh();
  },

  /** Shows the lines, and a little later the stores' stock and matching styles. */
  showGoods(records: ServerRecord[]) {
    lines.setStyles(records);
    footer.showButtons(true);
    VekApi.fire('billShown');
    void stock.getAllStocks();
  },

  /** Shows what depends on the store's settings. */
  showSettings() {
    head.showDemands();
    for (const line of allLines()) lines.redraw(line);
  },

  showFailure(text: string) {
    lines.setStyles([]);
    draw('.styles', 'failed').find('span').text(text);
    $('.bill-head').addClass('dn');
    footer.showButtons(false);
  },

  /** Forgets what belongs to the former store when the cart switches to another. */
  forget() {
    forgetSettings();
    gift.onSetBillFree(false);
    isPaymentDropped = isPresale;
  },

  retry() {
    isReadingSettings = false;
    bill.showNext();
  },

  /** Takes the former bill off the screen at once, and shows the one that is open now. */
  showNext() {
    // Otherwise the footer would go on offering actions for the former goods.
    bill.showFailure('');
    $('.styles').addClass('loading').empty();
    void bill.refresh();
  },

  /**
   * Cancels a payment that was broken off, because the goods can't change while it is open. A colleague's payment is left alone,
   * since her customer may be about to pay. So is one whose state nobody knows, since our customer may be paying at this moment.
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
