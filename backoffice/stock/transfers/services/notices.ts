/*
 * Lets a store answer a transfer notice, either by shipping the goods or by refusing. A notice is
 * first given an open transfer, whose lines point back to the notice's lines through
 * `orderLineId`. The store then counts goods into that transfer, up to the quantities of the
 * notice, and finally ships it, which closes the notice. Calls name either the notice or its
 * transfer in the same `p0670_id`, and `noticeOf` resolves both. Changes go through `transferOf`
 * with 'open', so a shipped transfer can't be changed here.
 */
import { findGoods } from '../../../goods/shelves';
import type { Database } from '../../../server/database';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { worksFor } from '../../../server/rights';
import { type Ask, type Handler, Refusal, service, type Takes } from '../../../server/service';
import { skuLineRow, storeLabel } from '../../shared/rows';
import { showLines } from '../../shared/viewing';
import { checkQuantity, ship, transferOf } from '../moving';
import { lineRow, transferRow } from '../rows';
import { newLine, newTransfer, type Transfer, type TransferLine, type TransferNotice } from '../tables/transfers';

const answer = (code: string, keys: string, handler: Handler, whose?: Takes['whose']) =>
  service(code, { form: 'invokeOld', keys, whose }, handler);

function noticeRow(db: Database, notice: TransferNotice) {
  // The receiving store has to exist, as its mobile number is read without a check.
  const to = byId(db.stores, notice.toStoreId)!;
  return {
    P0670_ID: notice.id,
    BILL_ID: notice.code,
    FULL_ORDER_ID: notice.channelOrderId,
    BILL_SETDATE: notice.date,
    SET_DEPARTMENT_NAME: storeLabel(db, notice.storeId),
    GET_DEPARTMENT_NAME: storeLabel(db, to.id),
    DEPARTMENT_MOBILE: to.mobile,
    BILL_REMARK: notice.remark,
    STATE_NAME: { open: '待发货', shipped: '已发货', refused: '已拒绝' }[notice.state],
    BILL_NUM: notice.lines.reduce((sum, { quantity }) => sum + quantity, 0),
  };
}

/** The notice that a call names, by its own id or by the id of the transfer that ships it. */
function noticeOf(ask: Ask): TransferNotice {
  const id = ask.text('p0670_id');
  // A transfer's id leads to its `noticeId`. If the id names no transfer, or one without a notice,
  // it is taken as the notice's own id. So with transfer 900 made for notice 77, both 900 and 77
  // find notice 77.
  const notice = byId(ask.db.transferNotices, byId(ask.db.transfers, id)?.noticeId || id);
  if (!notice) throw new Refusal('调货通知不存在');
  return notice;
}

const noticeLines = (ask: Ask, { lines }: TransferNotice) => lines.map(({ skuId, quantity }) => skuLineRow(ask, skuId, quantity));

answer('BAAA', 'depot_id start end', (ask) => {
  const open = ask.db.transferNotices.filter(({ storeId, state }) => storeId === ask.text('depot_id') && state === 'open');
  return pageOf(ask, open, (notice) => noticeRow(ask.db, notice));
});

/** Makes the transfer that ships a notice, unless there is one already. */
answer('BAAC', 'p0670_id depot_id op_type', (ask) => {
  const { db, user } = ask;
  const notice = noticeOf(ask);
  // Only an open notice can get a transfer, so one that was shipped or refused can't be started
  // again.
  if (notice.state !== 'open' || !worksFor(ask, notice.storeId)) throw new Refusal('调货通知已处理');
  // Returning the transfer already begun keeps its counted quantities and prevents a second open
  // transfer for one notice.
  const begun = db.transfers.find(({ noticeId, state }) => noticeId === notice.id && state === 'open');
  if (begun) return { V_BILL_NO: begun.id };
  // The notice's quantities aren't copied to the new lines. They stay on the notice as the limit,
  // which `wantedOf` finds through `orderLineId`.
  const transfer: Transfer = {
    ...newTransfer(db.newId(), notice.storeId, notice.toStoreId),
    createdBy: user.id,
    noticeId: notice.id,
    lines: notice.lines.map(({ id, skuId }) => ({ ...newLine(db.newId(), skuId), orderLineId: id })),
  };
  db.transfers.push(transfer);
  return { V_BILL_NO: transfer.id };
});

answer('B6KJ', 'p0670_id depot_id', (ask) => noticeRow(ask.db, noticeOf(ask)));
answer('B6JC', 'p0670_id depot_id start end', (ask) => {
  // The total counts all lines before the slice, so the phone knows how many there are beyond this
  // page.
  const lines = noticeLines(ask, noticeOf(ask));
  return { total: lines.length, data: lines.slice(ask.number('start'), ask.number('end')) };
});
showLines((ask) => {
  // Looks only among the notices and gives undefined for other ids, without a refusal. Transfers
  // register their own lines for the same key.
  const notice = byId(ask.db.transferNotices, ask.text('p0670_id'));
  return notice && noticeLines(ask, notice);
});

answer('BAAD', 'p0670_id depot_id', (ask) => {
  const transfer = transferOf(ask, 'open');
  return { ...transferRow(ask.db, transfer), FULL_ORDER_ID: noticeOf(ask).channelOrderId };
});

/**
 * A line that matches nothing on the notice has a limit of 0, so `count` accepts no pieces for it.
 */
const wantedOf = (ask: Ask, line: TransferLine) => noticeOf(ask).lines.find(({ id }) => id === line.orderLineId)?.quantity ?? 0;

answer(
  'BC0X',
  'p0670_id full_order_id depot_id cr_department_id op_type start end',
  (ask) =>
    pageOf(ask, transferOf(ask, 'open').lines, (line) => ({
      ...lineRow(ask, line),
      P0671_ID: line.id,
      ORDERSUB_ID: line.orderLineId,
      NOTICE_NUMS: wantedOf(ask, line),
      BILLSUB_LOGISTICS: line.courierName,
      BILLSUB_LOGISTICS_NO: line.courierNo,
      BILLSUB_REMARK: line.remark,
    })),
  { full_order_id: 'anybody: the bill tells the order', cr_department_id: 'anybody: the goods go there' },
);

function count(ask: Ask, line: TransferLine, quantity: number): void {
  // Checks the limit first and leaves negative or non-numeric quantities to `checkQuantity`. Both
  // come before the assignment, so a refused quantity leaves the line as it was.
  if (quantity > wantedOf(ask, line)) throw new Refusal('发货数量不能超过通知数量');
  line.quantity = checkQuantity(quantity);
}

answer('BAAV', 'p0670_id barcode clothing_id nums=1 depot_id', (ask) => {
  // If nothing is found, the id is undefined, no line matches and the call is refused below.
  const skuId = findGoods(ask.db, ask.text('clothing_id'))?.sku?.id;
  const line = transferOf(ask, 'open').lines.find((one) => one.skuId === skuId);
  if (!line) throw new Refusal('该商品不在调货通知中');
  // One scan adds one piece. With 3 wanted and 3 counted, the next scan asks for 4 and is refused.
  count(ask, line, line.quantity + 1);
});

/**
 * Builds the calls that change one field of one line, so that each finds and checks its line in
 * the same way.
 */
const change = (code: string, key: string, act: (ask: Ask, line: TransferLine) => void) =>
  answer(code, `p0670_id p0671_id ordersub_id ${key} depot_id`, (ask) => {
    const line = transferOf(ask, 'open').lines.find(({ id }) => id === ask.text('p0671_id'));
    // The line's id finds it, and the notice line's id must agree as well, or the call is refused.
    if (!line || line.orderLineId !== ask.text('ordersub_id')) throw new Refusal('商品明细已不存在');
    act(ask, line);
  });

// Sets the quantity outright, where a scan adds to it.
change('BAAK', 'nums', (ask, line) => count(ask, line, ask.number('nums')));
change('BC11', 'billsub_logistics', ({ text }, line) => void (line.courierName = text('billsub_logistics')));
change('BC2C', 'billsub_logistics_no', ({ text }, line) => void (line.courierNo = text('billsub_logistics_no')));
change('BAAM', 'billsub_remark', ({ text }, line) => void (line.remark = text('billsub_remark')));

answer('BAAN', 'p0670_id bill_style_sort bill_remark depot_id', (ask) => {
  const transfer = transferOf(ask, 'open');
  Object.assign(transfer, { category: ask.text('bill_style_sort'), remark: ask.text('bill_remark') });
});

service('Vek.Q71.API.dll/Vek.Q71.API/Q71_OutPut_LogisticsList', { form: 'invoke', keys: '' }, ({ db }) =>
  db.couriers.map(({ name }) => ({ DEPARTMENT_NAME: name })),
);

answer('BAAE', 'p0670_id depot_id', (ask) => {
  const transfer = transferOf(ask, 'open');
  // `ship` doesn't look at the category, so this has to come before any stock moves.
  if (!transfer.category) throw new Refusal('货品分类不能为空');
  // With 5 pieces on hand and 2 of them promised, all 5 can be sent here.
  ship(ask, transfer, 'onHand');
  // Comes after `ship`, so a refused shipment leaves the notice open. The transfer is still in the
  // table, so its id still leads to the notice.
  noticeOf(ask).state = 'shipped';
});

function drop(ask: Ask): void {
  const transfer = transferOf(ask, 'open');
  ask.db.transfers = ask.db.transfers.filter((one) => one !== transfer);
}

answer('BAAJ', 'p0670_id depot_id', (ask) => {
  // The notice has to be found before `drop`: the call names the transfer, and once that is
  // deleted its id no longer leads to the notice.
  const notice = noticeOf(ask);
  drop(ask);
  // If `drop` refuses, this isn't reached and the notice keeps its state.
  notice.state = 'refused';
});

/** Deletes the notice's transfer. The notice stays, and can be shipped by a new one. */
answer('BBUX', 'p0670_id', drop);
