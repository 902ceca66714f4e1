/*
 * Takes in the goods that other stores have sent. The two lists share `listed` and differ in the
 * state they show. The calls for a single bill go through `answer`, which hands them a transfer
 * still in state 'shipped'. The store first records differences and remarks on the lines; the last
 * call then books quantity plus difference into its stock and ends the editing.
 */
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { receive, transferOf } from '../moving';
import { lineRow, transferRow } from '../rows';
import type { Transfer, TransferLine } from '../tables/transfers';

const listKeys =
  'pageIndex pageSize=10 start end depot_id SEARCHSTR STYLE SET_BEGDATE SET_ENDDATE __configid pick_code branch_id=0';
const ofList = { __configid: 'anybody: it is the list’s own' } as const;
const period: [string, string] = ['SET_BEGDATE', 'SET_ENDDATE'];

/** The transfers that are on their way to the store, or those that it has received. */
function listed(ask: Ask, state: Transfer['state']) {
  // The search text is matched against the bill's code and the sending store's name. A style keeps
  // the transfers with at least one line of it, and an empty style keeps all.
  const { db, text } = ask;
  const found = db.transfers
    .filter((one) => one.toStoreId === text('depot_id') && one.state === state && ask.during(one.date))
    .filter((one) => ask.matches(one.code, byId(db.stores, one.fromStoreId)?.name))
    .filter(({ lines }) => !text('style') || lines.some(({ skuId }) => byId(db.skus, skuId)!.styleId === text('style')))
    .sort((one, other) => other.date.localeCompare(one.date) || other.id.localeCompare(one.id));
  return pageOf(ask, found, (transfer) => transferRow(db, transfer));
}

service('B402', { form: 'invokeOld', keys: listKeys, whose: ofList, search: 'SEARCHSTR', period }, (ask) =>
  listed(ask, 'shipped'),
);
service(
  'B467',
  {
    form: 'invokeOld',
    keys: `${listKeys} SYSTEM_TYPE=-2 BILL_DIFF=-2 BILL_TYPE2=-2`,
    whose: ofList,
    search: 'SEARCHSTR',
    period,
  },
  (ask) => listed(ask, 'received'),
);

const bill = 'p0670_id depot_id';
/**
 * `transferOf` runs before each handler, so none of them sees a transfer that was already
 * received.
 */
const answer = (code: string, keys: string, handler: (ask: Ask, transfer: Transfer) => unknown) =>
  service(code, { form: 'invokeOld', keys: `${bill} ${keys}` }, (ask) => handler(ask, transferOf(ask, 'shipped')));

answer('B406', '', ({ db }, transfer) => transferRow(db, transfer));
answer('B413', 'qry_all=1 start end', (ask, { lines }) => pageOf(ask, lines, (line) => lineRow(ask, line)));

/** The line with the SKU that the call names. */
function lineOf({ text }: Ask, { lines }: Transfer): TransferLine {
  const line = lines.find(({ skuId }) => skuId === text('clothing_id'));
  if (!line) throw new Refusal('单据中没有该商品');
  return line;
}

function setDifference(line: TransferLine, difference: number): void {
  // Also turns away NaN, which would pass the comparison below.
  if (!Number.isInteger(difference)) throw new Refusal('数量不正确');
  // With 5 sent, -5 is allowed and means that nothing arrived, while -6 is refused. More pieces
  // than were sent are allowed too.
  if (line.quantity + difference < 0) throw new Refusal('少收数已超出发货数');
  line.difference = difference;
}

answer('B417', 'clothing_id diff_num', (ask, transfer) => setDifference(lineOf(ask, transfer), ask.number('diff_num')));
// Without `void`, the assigned text would become the answer of the call.
answer('B418', 'clothing_id remark', (ask, transfer) => void (lineOf(ask, transfer).differenceRemark = ask.text('remark')));
answer('B432', 'clothing_id add_num', (ask, transfer) => {
  const line = lineOf(ask, transfer);
  // Adds to the difference recorded so far: -2 and then 1 gives -1. The limits apply to the new
  // sum, not to the step.
  setDifference(line, line.difference + ask.number('add_num'));
});
answer('BA4R', 'bill_get_remark', ({ text }, transfer) => void (transfer.receiveRemark = text('bill_get_remark')));

// Only reports whether a line has a difference and changes nothing. `receive` books the
// differences along with the quantities.
answer('B441', '', (_ask, { lines }) => {
  if (lines.some(({ difference }) => difference)) throw new Refusal('收货数与发货数存在差异');
});
// Sets the state to 'received', so a repeated call is refused by `transferOf` and the stock isn't
// added twice.
answer('B7SB', 'submit_type=1', ({ db }, transfer) => receive(db, transfer));
