// Requests for goods and returns of goods are filled in by the same steps, but each has service codes of its own.
import { stockOf } from '../../../goods/shelves';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import {
  addBill,
  billAsked,
  billToChange,
  headRow,
  isOfStyle,
  listed,
  matrixRows,
  removeBill,
  sellName,
  setQuantity,
  storeAsked,
  styleRows,
  submit,
} from '../bills';
import { colorRows, matrixHeads } from '../../shared/matrix';
import { partnersOf, replenishmentTypes, sellCodes, type StockRequest } from '../tables/requests';

/**
 * Registers the calls that begin, fill in, submit, remove and list a store's requests for goods
 * and its returns. Both kinds are kept in `db.stockRequests` and told apart by `kind`, so `serve`
 * registers their common calls twice, under different codes. A call finds its bill with
 * `billAsked` if it only reads and with `billToChange` if it writes, and the latter refuses a bill
 * that is no longer open. Quantities are written through `setQuantity`, and the lists go through
 * `listed`, which is given a test for the bills and a function for their state text.
 */
const form = 'invokeOld';
const styleKeys = 'p0670_id style_id stylever_id sell_code';
const cellKeys = 'p0670_id color_id size_id style_id stylever_id sell_code clothing_id nums';

interface Codes {
  read: string;
  styles: string;
  colors: string;
  removeStyle: string;
  remove: string;
  submit: string;
}

/**
 * Registers six calls for one kind of bill. The kind is also a guard: if the ID of a return is
 * sent to a code for requests, `billAsked` answers that the bill doesn't exist.
 */
function serve(kind: StockRequest['kind'], codes: Codes): void {
  service(codes.read, { form, keys: 'p0670_id' }, (ask) => headRow(ask.db, billAsked(ask, kind)));
  service(codes.styles, { form, keys: 'p0670_id start end' }, (ask) => ask.page(styleRows(ask, billAsked(ask, kind))));
  service(codes.colors, { form, keys: styleKeys }, (ask) => matrixRows(ask, billAsked(ask, kind).lines));
  service(codes.remove, { form, keys: 'p0670_id' }, (ask) => removeBill(ask, billToChange(ask, kind)));
  service(codes.submit, { form, keys: 'p0670_id' }, (ask) => submit(billToChange(ask, kind)));
  service(codes.removeStyle, { form, keys: styleKeys }, (ask) => {
    const bill = billToChange(ask, kind);
    const isOfThis = isOfStyle(ask);
    // A line goes only if its style, version and sell code all match, so the same style under
    // another sell code stays on the bill.
    bill.lines = bill.lines.filter((line) => !isOfThis(line) || line.sellCode !== ask.text('sell_code'));
  });
}

// Returns have the same column heads as transfers.
service('B7R5', { form, keys: styleKeys }, matrixHeads);

serve('replenishment', {
  read: 'B7QZ',
  styles: 'B7R2',
  colors: 'B7R4',
  removeStyle: 'B7KM',
  remove: 'B7KG',
  submit: 'B7KH',
});
serve('return', { read: 'B7VW', styles: 'B7O1', colors: 'B7O4', removeStyle: 'B7O3', remove: 'B7NU', submit: 'B7NV' });

/** The warehouse that the call names in `field`. The store has to trade with this warehouse. */
function partnerAsked({ db, text }: Ask, storeId: string, field: string): string {
  const partner = partnersOf(db, storeId).find(({ id }) => id === text(field));
  // The field tells the direction: a request lacks its sending warehouse, a return its receiving
  // one.
  if (!partner) throw new Refusal(field === 'set_department_id' ? '发货地不存在' : '收货地不存在');
  return partner.id;
}

service(
  'B7R1',
  {
    form,
    keys: [
      'p0670_id=0 depot_id set_department_id bill_selltype bill_style_sort bill_remark',
      'p0670_id depot_id set_department_id get_department_id bill_selltype bill_style_sort bill_remark',
    ],
  },
  (ask) => {
    const { text } = ask;
    const { id: storeId } = storeAsked(ask);
    // The head is built before anything is stored, so a wrong warehouse is refused without leaving
    // a new bill behind.
    const head = {
      fromStoreId: partnerAsked(ask, storeId, 'set_department_id'),
      sellType: text('bill_selltype'),
      category: text('bill_style_sort'),
      remark: text('bill_remark'),
    };
    // The ID '0' begins a request and answers with its new ID. With another ID, only the head of
    // that open bill changes; its receiver stays the store for which it was begun.
    if (text('p0670_id') === '0')
      return { V_BILL_NO: addBill(ask, { kind: 'replenishment', storeId, toStoreId: storeId, ...head }).id };
    Object.assign(billToChange(ask, 'replenishment'), head);
  },
);

service(
  'B7VV',
  {
    form,
    keys: [
      'bill_id=0 depot_id get_department_id bill_type bill_style_sort bill_remark',
      'p0670_id depot_id set_department_id get_department_id bill_type bill_style_sort bill_remark',
    ],
  },
  (ask) => {
    const { text } = ask;
    const { id: storeId } = storeAsked(ask);
    const head = {
      toStoreId: partnerAsked(ask, storeId, 'get_department_id'),
      type: text('bill_type'),
      category: text('bill_style_sort'),
      remark: text('bill_remark'),
    };
    // A new return comes without `p0670_id`, whereas a new request sends '0' there. Here the store
    // is the sender and the warehouse the receiver.
    if (!text('p0670_id')) return { V_BILL_NO: addBill(ask, { kind: 'return', storeId, fromStoreId: storeId, ...head }).id };
    Object.assign(billToChange(ask, 'return'), head);
  },
);

/**
 * Sets a line to `nums`, or adds `nums` to it if `add` is '1'. For a line with 3 pieces, `nums` 1
 * gives 1 without `add` and 4 with it. If the SKU has no line and the call has no sell code,
 * `setQuantity` begins one under '10'.
 */
function writeQuantity(ask: Ask, kind: StockRequest['kind']): void {
  const { text, number } = ask;
  setQuantity(ask, billToChange(ask, kind).lines, text('clothing_id'), number('nums'), text('sell_code'), text('add') === '1');
}

service('B7KN', { form, keys: cellKeys }, (ask) => writeQuantity(ask, 'replenishment'));
service('B826', { form, keys: 'p0670_id clothing_id nums=1 add=1' }, (ask) => writeQuantity(ask, 'replenishment'));
service('B7O5', { form, keys: [cellKeys, 'p0670_id clothing_id nums=1 add=1 sell_code?'] }, (ask) =>
  writeQuantity(ask, 'return'),
);

/** Changes the sell code of some lines. Lines that then have the same SKU and sell code become one. */
function changeSellCode(ask: Ask, isMeant: (line: StockRequest['lines'][0]) => boolean): void {
  const bill = billToChange(ask, 'return');
  const sellCode = ask.text('sell_code');
  if (!sellCodes[sellCode]) throw new Refusal('发货类型不存在');
  // The lines are added one by one to a new list, so lines that meet under one code are summed: 2
  // and 3 pieces of a SKU become 5. The bill gets this list only after the loop, so a refusal on
  // the way leaves its lines as they were.
  const lines: StockRequest['lines'] = [];
  for (const line of bill.lines)
    setQuantity(ask, lines, line.skuId, line.quantity, isMeant(line) ? sellCode : line.sellCode, true);
  bill.lines = lines;
}

service('B9PG', { form, keys: 'p0670_id sell_code' }, (ask) => changeSellCode(ask, () => true));
service('BA2H', { form, keys: 'p0670_id sell_code style_id stylever_id' }, (ask) => changeSellCode(ask, isOfStyle(ask)));

service('B9UH', { form, keys: 'set_department_id get_department_id department_id' }, () =>
  Object.keys(sellCodes).map((code) => ({ SELL_CODE: code, SELL_NAME: sellName(code) })),
);

for (const code of ['BAB9', 'BABA'])
  service(code, { form, keys: 'department_id start end' }, (ask) =>
    ask.page(partnersOf(ask.db, storeAsked(ask).id).map(({ id, name }) => ({ DEPARTMENT_ID: id, DEPARTMENT_NAME: name }))),
  );

/**
 * Codes count from 1, so the first name gets '1' and the second '2'. They depend on the position
 * alone: a name inserted in the middle shifts the codes of those after it.
 */
export const entries = (names: string[]) => names.map((DICT_NAME, at) => ({ DICT_CODE: String(at + 1), DICT_NAME }));
service('BB2K', { form, keys: 'depot_id' }, () => entries(replenishmentTypes));

/** The stock of the warehouse from which the goods come. For goods that the store returns, the stock of all its warehouses. */
service('BA7O', { form, keys: 'style_id stylever_id department_id set_department_id' }, (ask) => {
  const { db, text } = ask;
  const { id: storeId } = storeAsked(ask);
  const fromId = text('set_department_id');
  // A return is recognised by its sender being the store itself. If that store has two warehouses
  // with 4 and 3 free pieces of a SKU, the cell shows 7.
  const places = fromId === storeId ? partnersOf(db, storeId).map(({ id }) => id) : [fromId];
  return colorRows(ask, (skuId) => places.reduce((all, id) => all + stockOf(db, id, skuId).free, 0));
});

service('B7B3', { form, keys: 'style_id stylever_id get_department_id' }, (ask) => {
  const { db, text } = ask;
  const store = byId(db.stores, text('get_department_id'));
  if (!store) throw new Refusal('店铺不存在');
  // These rows have the colour's name in the field `COLOR`.
  const rows = (SORT: string, field: 'onHand' | 'inTransit') =>
    colorRows(ask, (skuId) => stockOf(db, store.id, skuId)[field]).map((row) => ({
      ...row,
      COLOR_ID: '',
      COLOR: row.COLOR_NAME,
      SORT,
    }));
  // The rows come twice, first with the pieces on hand and then with those in transit. `SORT`
  // tells the two sets apart.
  return [...rows('总库存', 'onHand'), ...rows('在途库存', 'inTransit')];
});

const listKeys = 'depot_id start end';
/**
 * Makes the test that `listed` applies to each bill. It takes several states because the list of
 * past returns spans two of them.
 */
const ofKind =
  (kind: StockRequest['kind'], ...states: StockRequest['state'][]) =>
  (bill: StockRequest) =>
    bill.kind === kind && states.includes(bill.state);

const approvals = { agreed: '已审批', refused: '已驳回' };

/** The state of a request for goods, as the phone shows it. */
export const replenishmentState = ({ state, approval }: StockRequest): string =>
  state === 'open' ? '未提交' : approval ? approvals[approval] : '已提交';

service('B7QW', { form, keys: listKeys }, (ask) => listed(ask, ofKind('replenishment', 'open'), replenishmentState));
service('B7VD', { form, keys: listKeys }, (ask) => listed(ask, ofKind('replenishment', 'submitted'), replenishmentState));

/** The state of a return, as the phone shows it. */
export function returnState(ask: Ask, bill: StockRequest): string {
  if (bill.state !== 'submitted') return bill.state === 'open' ? '未提交' : '已结案';
  // A shipping bill points to its return with `returnId`. While the shipping bill is still open,
  // the return goes on showing as approved.
  const isShipped = ask.db.stockRequests.some(({ returnId, state }) => returnId === bill.id && state === 'submitted');
  return isShipped ? '已发货' : '已审批';
}

const pagedKeys = `pageIndex pageSize=10 ${listKeys}`;
service('B7VS', { form, keys: `${pagedKeys} summary{ name expr type }` }, (ask) =>
  listed(ask, ofKind('return', 'open'), (bill) => returnState(ask, bill)),
);
service('B7YX', { form, keys: pagedKeys }, (ask) => listed(ask, ofKind('return', 'submitted'), (bill) => returnState(ask, bill)));
service('B668', { form, keys: `${pagedKeys} bill_over=-2 bill_type?` }, (ask) => {
  const type = ask.text('bill_type');
  // Closed returns are listed along with submitted ones. A missing `bill_type` and the value '-2'
  // both mean returns of every type.
  const isPast = ofKind('return', 'submitted', 'closed');
  return listed(
    ask,
    (bill) => isPast(bill) && (!type || type === '-2' || bill.type === type),
    (bill) => returnState(ask, bill),
  );
});
