import { received, totals } from '../cashier/bills/split';
import type { Address } from '../cashier/tables/addresses';
import type { Bill, BillLine } from '../cashier/tables/selling';
import { skuRow } from '../goods/rows';
import { costOf, round } from '../reports/figures';
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';
import { channelLineOf, isCompleted } from './sales';

const typeNames: Record<number, string> = { 1: '退货', 3: '退货', 10: '换货', 20: '换货' };

export const goodsRow = ({ db, user }: Ask, skuId: string) => skuRow(db, byId(db.skus, skuId)!, user);
export const courierName = (db: Database, id = '') => byId(db.couriers, id)?.name ?? id;
export const storeName = (db: Database, id: string) => byId(db.stores, id)?.name ?? '';
/** The street of goods that were sold in a store begins with the region already. */
export function addressOf({ province, city, district, street }: Address): string {
  const region = province + city + district;
  return street.startsWith(region) ? street : region + street;
}
export const amountOf = (line: Parameters<typeof costOf>[0]) => round(costOf(line));

export function headRow(db: Database, bill: Bill) {
  const { due, pieces } = totals(bill);
  return {
    order_id: bill.id,
    order_code: bill.code,
    order_no: bill.code,
    bill_type: bill.type,
    bill_type_name: typeNames[bill.type] ?? (bill.mode === 2 ? '预售' : ''),
    order_state: isCompleted(db, bill) ? '已完成' : '未完成',
    order_setdate: bill.soldAt,
    order_nums: pieces,
    order_ssums: due,
    order_fsums: received(bill),
    department_name: storeName(db, bill.storeId),
    vip_name: byId(db.members, bill.memberId)?.name ?? '',
    clerk_name: bill.clerkShares.map(({ clerkId }) => byId(db.users, clerkId)?.name).join('、'),
    bill_remark: bill.remark,
  };
}

export function soldLineRow(ask: Ask, bill: Bill, line: BillLine) {
  const { db } = ask;
  const deal = byId(db.deals, bill.id);
  const byChannel = channelLineOf(deal, line);
  const senderId = byChannel?.storeId ?? line.shippingStoreId;
  const parcel = byChannel ? byChannel.parcel : deal?.shipment;
  return {
    ...goodsRow(ask, line.skuId),
    ordersub_nums: line.quantity,
    ordersub_ssum: amountOf(line),
    department_name: storeName(db, bill.storeId),
    sent_type: line.sentBy ?? (senderId ? '2' : '0'),
    sent_name: storeName(db, senderId ?? ''),
    ordersub_logistics: courierName(db, parcel?.courierId),
    ordersub_logistics_no: parcel?.courierNo ?? '',
  };
}

type LineRow = (ask: Ask, bill: Bill, line: BillLine) => object;

/** A bill as the lists show it. */
export const saleRow = (ask: Ask, bill: Bill, lineRow: LineRow = soldLineRow) => ({
  ...headRow(ask.db, bill),
  decailist: bill.lines.map((line) => lineRow(ask, bill, line)),
});

/** A bill as its own page shows it, with payments, clerks and goods. */
export function saleDetail(ask: Ask, bill: Bill, lineRow: LineRow = soldLineRow) {
  const { db } = ask;
  const consignee = byId(db.deals, bill.id)?.consignee ?? bill.delivery;
  const receiver = consignee && { link_name: consignee.contact, link_tel: consignee.tel, link_addr: addressOf(consignee) };
  return {
    endanju: { ...headRow(db, bill), ...receiver },
    stylelist: bill.payments.map(({ payType, amount }) => ({
      pay_type: payType,
      pay_type_name: db.payTypes.find(({ code }) => code === payType)?.name ?? payType,
      pay_sums: amount,
    })),
    clerklist: bill.clerkShares.map(({ clerkId, percent }) => {
      const { name, photo, sex } = byId(db.users, clerkId)!;
      return { clerk_id: clerkId, clerk_name: name, clerk_photo: photo, clerk_sex: sex, sale_percent: percent };
    }),
    clothinglist: bill.lines.map((line) => lineRow(ask, bill, line)),
  };
}
