import type { Database } from '../../server/database';
import { round } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Bill, BillLine } from '../tables/selling';
import { stockOf } from '../../goods/shelves';
import { lineRow } from '../rows';
import { Refusal, type Ask } from '../../server/service';
import { isReturn } from './open';

interface Goods extends Partial<BillLine> {
  skuId: string;
  quantity: number;
}

/** Puts goods on a bill, as a new line. A gift costs nothing. */
export function addLine(db: Database, bill: Bill, goods: Goods): BillLine {
  const sku = byId(db.skus, goods.skuId);
  if (!sku) throw new Refusal('没有找到该商品');
  if (isReturn(bill)) throw new Refusal('退货单按单退换货不允许修改数量，不能添加商品');
  const { tagPrice } = byId(db.styles, sku.styleId)!;
  const line = { id: db.newId(), isReturn: false, tagPrice, price: goods.isGift ? 0 : sku.price, ...goods };
  bill.lines.push(line);
  return line;
}

export function lineOf(bill: Bill, id: string): BillLine {
  const line = bill.lines.find((found) => found.id === id);
  if (!line) throw new Refusal('商品明细已不存在');
  return line;
}

export function removeLine(bill: Bill, id: string): void {
  lineOf(bill, id);
  bill.lines = bill.lines.filter((line) => line.id !== id);
  // Once no goods come back any more, the bill is a sale like any other.
  if (bill.soldBillId && !bill.lines.some(({ soldLineId }) => soldLineId))
    Object.assign(bill, { type: 18, soldBillId: undefined, memberId: '', clerkShares: [], noPoints: undefined });
  if (bill.lines.length) return;
  // The next customer may belong to another distributor, or to none.
  delete bill.distributorId;
  // The next customer gets this bill, and must not pay with the former customer's coupons, cards or points.
  Object.assign(bill, { couponCodes: [], verifiedCoupons: [], cards: [], tagPoints: 0, birthdayOffer: false, payments: [] });
}

const within = (value: number, most: number) => Number.isFinite(value) && value >= 0 && value <= most;

/** What an edit of a line changes, by the name of the field. A new discount changes the price, and a new price the discount. */
const edits: Record<string, (line: BillLine, value: string) => void> = {
  BILLSUB_NUMS(line, value) {
    const quantity = round(Number(value));
    if (!quantity) throw new Refusal('数量不正确');
    if (line.isReturn) throw new Refusal('退货数量不允许修改');
    line.quantity = quantity;
  },
  BILLSUB_RATE(line, value) {
    if (!within(Number(value), 1)) throw new Refusal('折扣必须在0到1之间');
    line.price = round(line.tagPrice * Number(value));
  },
  BILLSUB_SPRICE(line, value) {
    if (!within(Number(value), line.tagPrice)) throw new Refusal('结算价不能高于吊牌价');
    line.price = round(Number(value));
  },
  BILLSUB_REMARK(line, value) {
    line.remark = value;
  },
};

export function changeLine(line: BillLine, field: string, value: string): void {
  if (!Object.hasOwn(edits, field)) throw new Refusal('未知的修改类型');
  if (line.soldLineId && /RATE|PRICE/.test(field)) throw new Refusal('退回商品按原单价格结算，不能改价');
  if (line.isGift && /RATE|PRICE/.test(field)) throw new Refusal('赠品不能改价');
  edits[field]!(line, value);
}

/** A line as the cashier's pages show it, with its clerk and the store's stock. */
export function cashierLine({ db, user }: Ask, bill: Bill, line: BillLine) {
  const { free, onHand, quota } = stockOf(db, bill.storeId, line.skuId);
  const clerkIds = line.clerkShares?.map(({ clerkId }) => clerkId) ?? [line.clerkId ?? ''];
  return {
    ...lineRow(db, line, user),
    clerk_name: clerkIds.map((id) => byId(db.users, id)?.name ?? '').join('、'),
    location_name: byId(db.floors, line.floorId ?? '')?.name ?? '',
    action_name: byId(db.mallActivities, line.mallActivityId ?? '')?.name ?? '',
    stock_num: free,
    stock_kc: onHand,
    stock_quota_num: quota,
    stock_bdi_quota_num: quota,
    cansales_nums: free,
    sku_status: '',
  };
}
