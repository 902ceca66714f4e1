// An approved return leaves the store on a shipping bill.
import { stockOf, takeStock } from '../../../goods/shelves';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { addBill, billAsked, billToChange, headRow, removeBill, setQuantity, skuRows, submit } from '../bills';
import { type RequestLine, shippingTypes, type StockRequest } from '../tables/requests';
import { entries } from './editors';

/**
 * Takes an approved return through its shipping bill: the bill is begun, filled from the return or
 * piece by piece, checked against the stock and sent. The shipping bill is a separate entry in
 * `db.stockRequests` that points to its return with `returnId`. The return's lines set the limit
 * for what can be entered, and they are never changed here. Sending submits the bill and moves the
 * stock; closing the return is a call of its own.
 */
const form = 'invokeOld';
const billKeys = 'p0670_id depot_id';
const lineKeys = `${billKeys} clothing_id sell_code`;

const openShipping = (ask: Ask) => billToChange(ask, 'shipping');

/**
 * Without an `id`, `billAsked` falls back to the call's `p0670_id`. Calls that name a shipping
 * bill must therefore pass its `returnId`.
 */
function approvedReturn(ask: Ask, id?: string): StockRequest {
  const bill = billAsked(ask, 'return', id);
  if (bill.state !== 'submitted') throw new Refusal(bill.state === 'closed' ? '单据已结案' : '单据未审批');
  return bill;
}

service('B616', { form, keys: billKeys }, (ask) => {
  const approved = approvedReturn(ask);
  // A return has one shipping bill at a time. Asking again while it is open gives the same bill,
  // and once it was sent the return can only be closed.
  const made = ask.db.stockRequests.find(({ returnId }) => returnId === approved.id);
  if (made && made.state !== 'open') throw new Refusal('该退货单已发货，请结案');
  const { storeId, fromStoreId, toStoreId, category } = approved;
  const bill =
    made ??
    addBill(ask, {
      kind: 'shipping',
      storeId,
      fromStoreId,
      toStoreId,
      category,
      sellType: shippingTypes[0],
      returnId: approved.id,
    });
  return { V_BILL_NO: bill.id };
});

service('B7YS', { form, keys: billKeys }, (ask) => {
  const approved = approvedReturn(ask);
  // If the return is closed before its shipping bill was sent, this bill would stay open for ever.
  const open = ask.db.stockRequests.find(({ returnId, state }) => returnId === approved.id && state === 'open');
  if (open) removeBill(ask, open);
  approved.state = 'closed';
});

service('B625', { form, keys: billKeys }, (ask) => headRow(ask.db, billAsked(ask, 'shipping')));
service('B628', { form, keys: `${billKeys} start end` }, (ask) => ask.page(skuRows(ask, billAsked(ask, 'shipping'))));

service('B84D', { form, keys: `${billKeys} bill_selltype bill_style_sort bill_remark` }, (ask) => {
  const { text } = ask;
  Object.assign(openShipping(ask), {
    sellType: text('bill_selltype'),
    category: text('bill_style_sort'),
    remark: text('bill_remark'),
  });
});

service('B636', { form, keys: billKeys }, (ask) => {
  const bill = openShipping(ask);
  // Replaces what was entered so far with everything approved. Each line is copied, because a
  // shared line would let an edit of the shipping bill change the approved quantity.
  bill.lines = approvedReturn(ask, bill.returnId).lines.map((line) => ({ ...line }));
});

const isSameLine = (one: RequestLine) => (other: RequestLine) => one.skuId === other.skuId && one.sellCode === other.sellCode;
const tooMany = '退货数量不能超过已批数量';

service('B633', { form, keys: `${billKeys} clothing_id code nums=1 add=1` }, (ask) => {
  const bill = openShipping(ask);
  const skuId = ask.text('clothing_id');
  const approved = approvedReturn(ask, bill.returnId).lines.filter((line) => line.skuId === skuId);
  if (!approved.length) throw new Refusal('该商品不在已批退货单中');
  // Takes the first approved line that isn't full yet. If a SKU is approved with 2 pieces under
  // one sell code and 1 under another, the third call finds 2 < 2 false, then 0 < 1 true, and uses
  // the second code. A fourth call is refused.
  const line = approved.find((one) => (bill.lines.find(isSameLine(one))?.quantity ?? 0) < one.quantity);
  if (!line) throw new Refusal(tooMany);
  setQuantity(ask, bill.lines, skuId, 1, line.sellCode, true);
});

function lineAsked({ text }: Ask, bill: StockRequest): RequestLine {
  const line = bill.lines.find(({ skuId, sellCode }) => skuId === text('clothing_id') && sellCode === text('sell_code'));
  if (!line) throw new Refusal('单据中没有该商品');
  return line;
}

service('B630', { form, keys: `${lineKeys} nums` }, (ask) => {
  const bill = openShipping(ask);
  const line = lineAsked(ask, bill);
  const approved = approvedReturn(ask, bill.returnId).lines.find(isSameLine(line));
  // The number replaces the line's quantity, so it is compared with the approved quantity by
  // itself: of 3 approved pieces, 3 can be entered and 4 are refused.
  if (ask.number('nums') > (approved?.quantity ?? 0)) throw new Refusal(tooMany);
  setQuantity(ask, bill.lines, line.skuId, ask.number('nums'), line.sellCode);
});
service('B631', { form, keys: `${lineKeys} remark` }, (ask) => {
  lineAsked(ask, openShipping(ask)).remark = ask.text('remark');
});
service('B632', { form, keys: lineKeys }, (ask) => {
  const bill = openShipping(ask);
  const removed = lineAsked(ask, bill);
  bill.lines = bill.lines.filter((line) => line !== removed);
});
service('B637', { form, keys: billKeys }, (ask) => removeBill(ask, openShipping(ask)));

function checkStock({ db }: Ask, { storeId, lines }: StockRequest): void {
  const wanted = new Map<string, number>();
  // Quantities are summed by SKU first, since a SKU may stand under several sell codes. Two lines
  // of 2 pieces would each pass with 3 free, but together they need 4.
  for (const { skuId, quantity } of lines) wanted.set(skuId, (wanted.get(skuId) ?? 0) + quantity);
  for (const [skuId, quantity] of wanted)
    if (quantity > stockOf(db, storeId, skuId).free)
      throw new Refusal(`${byId(db.styles, byId(db.skus, skuId)!.styleId)!.name}（${skuId}）库存不足`);
}

service('B8R5', { form, keys: billKeys }, (ask) => checkStock(ask, openShipping(ask)));

service('B638', { form, keys: `${billKeys} suredate` }, (ask) => {
  const { db } = ask;
  const bill = openShipping(ask);
  // The stock is checked and the bill submitted before any stock moves, so a refusal leaves the
  // shelves as they were. `submit` also drops lines without pieces and sets today's date, which
  // the next line replaces with the date from the call.
  checkStock(ask, bill);
  submit(bill);
  bill.submittedOn = ask.text('suredate');
  // The warehouse receives the goods without any further step in the app, so they count as arrived at once.
  for (const { skuId, quantity } of bill.lines) {
    takeStock(db, bill.fromStoreId, skuId, quantity);
    // Taking a negative quantity puts the pieces on the receiver's shelves.
    takeStock(db, bill.toStoreId, skuId, -quantity);
  }
});

service('BANT', { form, keys: 'depot_id' }, () => entries(shippingTypes));
