/*
 * Turns transfers and their lines into the rows that the sending, receiving and notice pages show.
 * `transferRow` builds on `headFields` and adds sums over the lines, while `lineRow` does the same
 * arithmetic for one line. In both, the received quantity isn't stored but derived as the sent
 * quantity plus the difference.
 */
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { Ask } from '../../server/service';
import { skuLineRow, storeLabel } from '../shared/rows';
import type { Transfer, TransferLine } from './tables/transfers';

const stateNames = { open: '未发货', shipped: '已发货', received: '已收货' };

/**
 * The line's SKU has to exist, or reading the price throws.
 */
const priceOf = (db: Database, { skuId }: TransferLine) => byId(db.skus, skuId)!.price;

/** The head that the phone reads. When saving, the phone sends all these fields back. */
export const headFields = (db: Database, transfer: Transfer) => ({
  P0670_ID: transfer.id,
  BILL_ID: transfer.code,
  SET_DEPARTMENT_ID: transfer.fromStoreId,
  SET_DEPARTMENT_NAME: storeLabel(db, transfer.fromStoreId),
  GET_DEPARTMENT_ID: transfer.toStoreId,
  GET_DEPARTMENT_NAME: storeLabel(db, transfer.toStoreId),
  BILL_STYLE_SORT: transfer.category,
  BILL_REMARK: transfer.remark,
  BILL_SETDATE: transfer.date,
  BILL_CNEE: transfer.contact,
  BILL_CNEE_TEL: transfer.tel,
  BILL_CNEE_ADDR: transfer.address,
  LOGITICS_ID: transfer.courierId || 0,
  LOGITICS_BILL: transfer.courierNo,
  BILL_SELLTYPE: transfer.sellType,
  BACK_CALCTYPE: transfer.backCalcType,
  BILL_BUSINESS_SORT: transfer.businessSort,
});

/** A transfer in a list, or on a page that can't change it. */
export function transferRow(db: Database, transfer: Transfer) {
  const pieces = transfer.lines.reduce((sum, { quantity }) => sum + quantity, 0);
  // A difference is negative when pieces are missing: 5 sent with a difference of -1 makes 4
  // received. The row shows this sum only once the transfer is received, since before that it
  // would merely repeat the sent quantity.
  const received = transfer.lines.reduce((sum, { quantity, difference }) => sum + quantity + difference, 0);
  // Rounded once, after adding up, so that rounding errors of single lines don't pile up.
  const amount = round(transfer.lines.reduce((sum, line) => sum + line.quantity * priceOf(db, line), 0));
  // A transfer without a notice has type 1 and notice id 0, one with a notice has type 2. The
  // `bill_type` filter of the sending list uses the same two codes.
  return {
    ...headFields(db, transfer),
    BILL_TYPE: transfer.noticeId ? 2 : 1,
    NOTICE_P0670_ID: transfer.noticeId || 0,
    STATE_NAME: stateNames[transfer.state],
    BILL_NUM: pieces,
    BILL_GET_NUM: transfer.state === 'received' ? received : '',
    BILL_SSUM: amount,
    BILL_SELLREMARK: transfer.remark,
    BILL_GET_REMARK: transfer.receiveRemark,
    BILL_CREATE_NAME: byId(db.users, transfer.createdBy)?.name ?? '',
    BILL_SUBMIT_DATE: transfer.shippedOn,
    BILL_GET_DATE: transfer.receivedOn,
    DEPARTMENT_MOBILE: byId(db.stores, transfer.toStoreId)?.mobile ?? '',
  };
}

/** A line with the sent and the received quantity. */
export function lineRow(ask: Ask, line: TransferLine) {
  // The amount received takes the price from this row, so both amounts of a line rest on one
  // price.
  const row = skuLineRow(ask, line.skuId, line.quantity);
  const received = line.quantity + line.difference;
  return {
    ...row,
    GET_NUMS: received,
    GET_SSUM: round(received * row.BILLSUB_SPRICE),
    DIFF_NUM: line.difference,
    DIFF_REMARK: line.differenceRemark,
  };
}
