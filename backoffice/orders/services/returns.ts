/*
 * Lets a clerk take back or exchange goods of a sold bill, in steps that share one draft in
 * `db.returnDrafts`. `B571` lists the bills that qualify and `B574` shows the lines of one.
 * `CheckOutInsertReturnTemp` then stores a draft, which the calls from `B69Q` to `BC8B` read and
 * edit in place, and `CheckOutInsertReturn` hands it to the cashier and removes it. A whole return
 * may skip the editing: its draft is built and handed over within one call.
 */
import { pageOf } from '../../server/paging';
import { billToChange } from '../../cashier/bills/open';
import { round } from '../../reports/figures';
import { type Ask, Refusal, service } from '../../server/service';
import { checkCashierIsFree, handToCashier, leftOf, lineToGiveOut, newDraft, soldLines } from '../returning';
import { amountOf, goodsRow, headRow } from '../rows';
import { saleOf, salesOf } from '../sales';
import type { ReturnDraft, ReturnLine } from '../tables/afterSale';

const checkout = 'miraBillsCheckoutService';

const soldBill = (ask: Ask) => saleOf(ask, 'p0670_id');

/**
 * Finding and dropping a draft both use this test, so they agree on what identifies it: the bill
 * and the user together.
 */
const isOwnDraft =
  ({ user, text }: Ask) =>
  ({ id, userId }: ReturnDraft) =>
    id === text('p0670_id') && userId === user.id;

function draftOf(ask: Ask): ReturnDraft {
  const draft = ask.db.returnDrafts.find(isOwnDraft(ask));
  if (!draft) throw new Refusal('退换货明细已不存在，请重新选择单据');
  return draft;
}

/**
 * Finding no draft is fine here: a first start and a whole return without an earlier draft both
 * come through.
 */
function dropDraft(ask: Ask): void {
  const isOwn = isOwnDraft(ask);
  ask.db.returnDrafts = ask.db.returnDrafts.filter((draft) => !isOwn(draft));
}

/**
 * Returns the stored object itself, not a copy, so what a caller sets on it stays in the draft.
 */
function lineOf(ask: Ask): ReturnLine {
  const line = draftOf(ask).lines.find(({ id }) => id === ask.text('serial_no'));
  if (!line) throw new Refusal('商品明细已不存在');
  return line;
}

const lineRow = (ask: Ask, line: ReturnLine) => ({
  ...goodsRow(ask, line.skuId),
  SERIAL_NO: line.id,
  SALE_NUMS: line.sold,
  TH_NUMS: line.returnedBefore,
  NUMS: line.quantity,
  SUMS: amountOf(line),
  BILLSUB_SPRICE: round(line.price),
  BILLSUB_REMARK: line.remark,
});

service(
  'B571',
  { form: 'invokeOld', keys: 'pageIndex pageSize depot_id begdate enddate bill_id clerk_id start end', search: 'bill_id' },
  (ask) => {
    // The goods of a presale haven't left the store yet, so they can't come back.
    const sales = salesOf(ask).filter(({ mode, lines }) => mode !== 2 && lines.some(({ quantity }) => quantity > 0));
    // One line above 0 is enough: a bill with quantities 2 and -1 is listed, one with only -1 is
    // not.
    return pageOf(ask, sales, (bill) => {
      const head = headRow(ask.db, bill);
      return {
        P0670_ID: bill.id,
        BILL_ID: bill.id,
        BILL_CODE: bill.code,
        SETDATE: bill.soldAt,
        NUMS: head.order_nums,
        SSUMS: head.order_ssums,
        TH_NUMS: soldLines(ask.db, bill).reduce((sum, { returnedBefore }) => sum + returnedBefore, 0),
        VIP_NAME: head.vip_name,
        CLERK_NAME: head.clerk_name,
      };
    });
  },
);

// The row is built from a copy whose quantity is the sold one, so `NUMS` and `SUMS` describe the
// sale and not a pending return.
service('B574', { form: 'invokeOld', keys: 'p0670_id' }, (ask) =>
  soldLines(ask.db, soldBill(ask)).map((line) => lineRow(ask, { ...line, quantity: line.sold })),
);

const ofOperation = 'depot_id p0670_id op_type retail_type=0 bill_id';

service(`${checkout}.CheckOutInsertReturnTemp`, { form: 'invokeV3Java', keys: `v1{ ${ofOperation} all=0 }` }, (ask) => {
  // This runs before anything is changed, so a refusal leaves an earlier draft as it was.
  checkCashierIsFree(ask.db, billToChange(ask), soldBill(ask), ask.user.id);
  const draft = newDraft(ask.db, soldBill(ask), ask.text('op_type'), ask.user.id);
  // The old draft goes only after the new one could be built. Without this step `draftOf` would
  // keep finding the older of the two.
  dropDraft(ask);
  ask.db.returnDrafts.push(draft);
});

service(`${checkout}.CheckOutInsertReturn`, { form: 'invokeV3Java', keys: `v1{ ${ofOperation} all=1? }` }, (ask) => {
  // With `all`, the draft is never stored. Its operation is "2", so the check below also demands
  // `op_type` "2".
  const draft = ask.text('all') ? newDraft(ask.db, soldBill(ask), '2', ask.user.id) : draftOf(ask);
  // The clerk may have started again from another page: if the stored draft is now an exchange,
  // "1", a page that still sends "0" is refused.
  if (draft.operation !== ask.text('op_type')) throw new Refusal('该单据的退换货已重新开始，请重新选择单据');
  handToCashier(ask.db, draft, billToChange(ask));
  // Comes last, so that the draft survives if handing it over throws. After a whole return it also
  // clears a draft that was begun for the same bill.
  dropDraft(ask);
});

service('B69Q', { form: 'invokeOld', keys: 'depot_id p0670_id bill_id old_id', whose: { old_id: 'bill' } }, (ask) =>
  draftOf(ask).lines.map((line) => lineRow(ask, line)),
);

/** `op_type` "1" adds goods that the customer returns, "0" goods that she gets in exchange. */
service(
  'B69T',
  { form: 'invokeOld', keys: 'depot_id p0670_id old_id bill_id op_type code clothing_id nums=0 type', whose: { old_id: 'bill' } },
  (ask) => {
    const draft = draftOf(ask);
    const [skuId, isTakenBack] = [ask.text('clothing_id'), ask.text('op_type') === '1'];
    // A bill can hold the same goods in several lines, and a return takes all of them. An exchange
    // adds a single line.
    const wanted = isTakenBack
      ? soldLines(ask.db, soldBill(ask)).filter((line) => line.skuId === skuId)
      : [lineToGiveOut(ask.db, draft, skuId)];
    if (!wanted.length) throw new Refusal('原单没有该商品');
    // Returned lines are compared by id, goods given out by `skuId` among lines with nothing sold.
    // So one draft can take back and give out the same goods.
    const isListed = ({ id }: ReturnLine) =>
      draft.lines.some((line) => (isTakenBack ? line.id === id : line.skuId === skuId && !line.sold));
    const added = wanted.filter((line) => !isListed(line));
    if (!added.length) throw new Refusal('该商品已在明细中，请直接填写数量');
    draft.lines.push(...added);
  },
);

/** `op_type` "1" changes the quantity, "4" the remark. */
service(
  `${checkout}.UpdateReturnsubTmp`,
  { form: 'invokeV3Java', keys: 'v1{ depot_id p0670_id old_id op_type value serial_no }', whose: { old_id: 'bill' } },
  (ask) => {
    const line = lineOf(ask);
    const quantity = ask.number('value');
    // The remark comes first because the quantity limits don't concern it. With 2 pieces left, -2
    // is accepted and -3 refused; a sold line also refuses 1, since only goods given out may go
    // above 0.
    if (ask.text('op_type') === '4') line.remark = ask.text('value');
    else if (ask.text('op_type') !== '1') throw new Refusal('退换货不允许修改价格');
    else if (quantity < -leftOf(line) || (line.sold > 0 && quantity > 0)) throw new Refusal('数量超出可退换的范围');
    else line.quantity = quantity;
    return lineRow(ask, line);
  },
);

service('BC8B', { form: 'invokeOld', keys: 'depot_id p0670_id serial_no' }, (ask) => {
  const { lines } = draftOf(ask);
  // `indexOf` compares by identity, which works because `lineOf` returns the object from this same
  // array. It throws for an unknown line, so `splice` never gets -1, which would remove the last
  // line.
  lines.splice(lines.indexOf(lineOf(ask)), 1);
});
