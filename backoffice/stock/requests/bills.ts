import { sum } from '../../goods/queries/book';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId, groupBy } from '../../server/lookup';
import { type Ask, Refusal } from '../../server/service';
import { colorRows } from '../shared/matrix';
import { skuLineRow, storeLabel } from '../shared/rows';
import { codeOf } from '../transfers/tables/transfers';
import { prefixes, type RequestLine, sellCodes, type StockRequest } from './tables/requests';

export function storeAsked({ store }: Ask) {
  if (!store) throw new Refusal('店铺不存在');
  return store;
}

export function billAsked(ask: Ask, kind: StockRequest['kind'], id = ask.text('p0670_id')): StockRequest {
  const bill = byId(ask.db.stockRequests, id);
  if (bill?.kind !== kind) throw new Refusal('单据不存在');
  return bill;
}

export function billToChange(ask: Ask, kind: StockRequest['kind']): StockRequest {
  const bill = billAsked(ask, kind);
  if (bill.state !== 'open') throw new Refusal('单据已提交，不能操作');
  return bill;
}

type Given = Pick<StockRequest, 'kind' | 'storeId' | 'fromStoreId' | 'toStoreId'> & Partial<StockRequest>;

export function addBill(ask: Ask, given: Given): StockRequest {
  const id = ask.db.newId();
  const bill: StockRequest = {
    id,
    code: codeOf(prefixes[given.kind], day(), id),
    category: '',
    sellType: '',
    type: '',
    remark: '',
    date: day(),
    submittedOn: '',
    createdBy: ask.user.id,
    state: 'open',
    returnId: '',
    lines: [],
    ...given,
  };
  ask.db.stockRequests.push(bill);
  return bill;
}

export function removeBill({ db }: Ask, bill: StockRequest): void {
  db.stockRequests = db.stockRequests.filter((other) => other !== bill);
}

/** Submits a bill. Sizes for which no quantity was entered are removed. */
export function submit(bill: StockRequest): void {
  const lines = bill.lines.filter(({ quantity }) => quantity > 0);
  if (!lines.length) throw new Refusal('单据没有商品，不能提交');
  Object.assign(bill, { lines, state: 'submitted', submittedOn: day() });
}

/** Sets the quantity of a SKU, or adds to it with `isAdded`. Without a sell code, the SKU's first line counts. */
export function setQuantity({ db }: Ask, lines: RequestLine[], skuId: string, quantity: number, sellCode = '', isAdded = false) {
  if (!byId(db.skus, skuId)) throw new Refusal('没有找到该商品');
  if (!Number.isInteger(quantity) || quantity < 0) throw new Refusal('数量不正确');
  let line = lines.find((one) => one.skuId === skuId && (!sellCode || one.sellCode === sellCode));
  if (!line) lines.push((line = { skuId, sellCode: sellCode || '10', quantity: 0, remark: '' }));
  line.quantity = isAdded ? line.quantity + quantity : quantity;
}

/** Tests whether a line belongs to the style that a call names, whatever its sell code. */
export const isOfStyle =
  ({ db, text }: Ask) =>
  ({ skuId }: RequestLine): boolean => {
    const sku = byId(db.skus, skuId)!;
    return sku.styleId === text('style_id') && sku.versionId === text('stylever_id');
  };

/** The quantities of the style that a call names, by colour and size. */
export const matrixRows = (ask: Ask, lines: RequestLine[]) =>
  colorRows(ask, (skuId) =>
    sum(
      lines.filter((line) => line.skuId === skuId && line.sellCode === ask.text('sell_code')),
      ({ quantity }) => quantity,
    ),
  );

export const sellName = (code: string) => (sellCodes[code] ? `[${code}]${sellCodes[code]}` : '');

/** The price that a store pays its warehouse for a piece. */
const settlementPrice = (tagPrice: number) => round(tagPrice * 0.55);

/** A piece's prices on a bill: for requested goods the customer's price, for returned goods the warehouse's price. */
function pricesOf(db: Database, kind: string, skuId: string) {
  const sku = byId(db.skus, skuId)!;
  const { tagPrice } = byId(db.styles, sku.styleId)!;
  return { tagPrice, price: kind === 'replenishment' ? sku.price : settlementPrice(tagPrice) };
}

type Lines = { kind: string; lines: RequestLine[] };

export function totalsOf(db: Database, { kind, lines }: Lines) {
  const priced = lines.map(({ skuId, quantity }) => ({ quantity, ...pricesOf(db, kind, skuId) }));
  return {
    BILL_NUM: sum(lines, ({ quantity }) => quantity),
    BILL_SSUM: sum(priced, ({ quantity, price }) => quantity * price),
    BILL_XSUM: sum(priced, ({ quantity, tagPrice }) => quantity * tagPrice),
  };
}

/** The terms and the sums of lines with the same sell code. */
function termsOf(db: Database, kind: string, lines: RequestLine[]) {
  const [{ skuId, sellCode }] = lines as [RequestLine];
  const { price, tagPrice } = pricesOf(db, kind, skuId);
  const { BILL_NUM, BILL_SSUM, BILL_XSUM } = totalsOf(db, { kind, lines });
  return {
    SELL_CODE: sellCode,
    SELL_NAME: sellName(sellCode),
    BILLSUB_SPRICE: price,
    BILLSUB_XPRICE: tagPrice,
    BILLSUB_NUMS: BILL_NUM,
    BILLSUB_SSUM: BILL_SSUM,
    BILLSUB_XSUM: BILL_XSUM,
  };
}

/** A row for each style, version and sell code. */
export function styleRows({ db }: Ask, { kind, lines }: Lines) {
  const skuOf = ({ skuId }: RequestLine) => byId(db.skus, skuId)!;
  const styles = [...groupBy(lines, (line) => [skuOf(line).styleId, skuOf(line).versionId, line.sellCode].join()).values()];
  const total = sum(lines, ({ quantity }) => quantity);
  return styles.map((found) => {
    const { styleId, versionId, styleColorId } = skuOf(found[0]!);
    return {
      STYLE_ID: styleId,
      STYLE_NAME: byId(db.styles, styleId)!.name,
      STYLEVER_ID: versionId,
      STYLEVER_NAME: byId(db.versions, versionId)!.name,
      STYCOLVER_IMG: byId(db.styleColors, styleColorId)!.picture,
      ...termsOf(db, kind, found),
      TOTAL_BILL_NUMS: total,
    };
  });
}

/** A row for each SKU and sell code. */
export const skuRows = (ask: Ask, { kind, lines }: Lines) =>
  lines.map((line) => ({
    ...skuLineRow(ask, line.skuId, line.quantity),
    ...termsOf(ask.db, kind, [line]),
    REMARK: line.remark,
  }));

/** The head of a bill. Lists pass a `nameOf` that adds the stores' codes to their names. */
export const headRow = (db: Database, bill: StockRequest, nameOf = (id: string) => byId(db.stores, id)?.name ?? '') => ({
  P0670_ID: bill.id,
  BILL_ID: bill.code,
  BILL_SETDATE: bill.date,
  SET_DEPARTMENT_ID: bill.fromStoreId,
  SET_DEPARTMENT_NAME: nameOf(bill.fromStoreId),
  GET_DEPARTMENT_ID: bill.toStoreId,
  GET_DEPARTMENT_NAME: nameOf(bill.toStoreId),
  BILL_STYLE_SORT: bill.category,
  BILL_SELLTYPE: bill.sellType,
  BILL_TYPE: bill.type,
  BILL_REMARK: bill.remark,
  BILL_CREATE_NAME: byId(db.users, bill.createdBy)?.name ?? '',
  BILL_CREATE_DATE: bill.date,
  BILL_SUBMIT_DATE: bill.submittedOn,
});

const newestFirst = (one: StockRequest, other: StockRequest) =>
  other.date.localeCompare(one.date) || Number(other.id) - Number(one.id);

/** A store's bills of one kind, as the lists show them. */
export function listed(ask: Ask, isShown: (bill: StockRequest) => boolean, stateOf: (bill: StockRequest) => string) {
  const { db } = ask;
  const store = storeAsked(ask);
  const found = db.stockRequests.filter((bill) => bill.storeId === store.id && isShown(bill)).sort(newestFirst);
  const { data, total } = ask.page(found);
  const rows = data.map((bill) => ({
    ...headRow(db, bill, (id) => storeLabel(db, id)),
    ...totalsOf(db, bill),
    STATE_NAME: stateOf(bill),
  }));
  return { data: rows, total };
}
