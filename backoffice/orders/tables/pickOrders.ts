import { storeClerks } from '../../cashier/bills/clerks';
import type { Address } from '../../cashier/tables/addresses';
import { tables, type Database } from '../../server/database';
import { timeText } from '../../server/days';
import { byId } from '../../server/lookup';
import { random } from '../../server/random';
import { someConsignee, someParcelNumber } from './parcels';

export type PickState = 'toAccept' | 'toPick' | 'toShip' | 'shipped' | 'collected' | 'rejected';

export interface PickLine {
  skuId: string;
  quantity: number;
  /** The price of one piece, in yuan. */
  price: number;
  scanned: number;
  rejectReason: string;
}

/** The part of a customer's order that one store picks and ships. The customer has ordered in another channel. */
export interface PickOrder {
  id: string;
  /** The id of this part in the customer's order. Store messages use it. */
  subOrderId: string;
  orderCode: string;
  storeId: string;
  state: PickState;
  /** The channel in which the customer has ordered. */
  source: string;
  orderedAt: string;
  /** When the goods have to be on their way. */
  dueAt: string;
  consignee: Address;
  orderRemark: string;
  clientRemark: string;
  courierId: string;
  /** The customer has chosen the courier, so the store may not. */
  isCourierFixed: boolean;
  courierNo: string;
  /** The clerk who ships the order. */
  clerkId: string;
  parcels: number;
  isOrderPrinted: boolean;
  isWaybillPrinted: boolean;
  /** The person who collected the order in the store. */
  pickup?: { name: string; tel: string; remark: string };
  lines: PickLine[];
}

declare module '../../server/database' {
  interface Database {
    pickOrders: PickOrder[];
    rejectReasons: string[];
  }
}

/** The states of a store's demo orders, the newest order first. */
const states: PickState[] = [
  ...(['toAccept', 'toPick', 'toShip', 'toAccept', 'toShip', 'toPick', 'toAccept', 'toShip'] as const),
  ...(['shipped', 'collected', 'shipped', 'rejected', 'shipped', 'shipped', 'collected'] as const),
];
const sources = ['微信商城', '品牌官网', '直播间', '', '微信商城'];
const orderRemarks = ['', '', '会员生日，请附赠贺卡', '', '', '', '加急，今天务必发出'];
const clientRemarks = ['请用礼盒包装', '', '', '', '工作日白天送货'];

const hoursAgo = (hours: number) => timeText(new Date(Date.now() - hours * 3_600_000));

function ordersOf(db: Database, storeId: string): PickOrder[] {
  const chance = random(`pick orders ${storeId}`);
  const shelf = db.stock.filter((row) => row.storeId === storeId);
  const clerks = storeClerks(db, storeId);
  return states.map((state, at) => {
    const serial = `${storeId}${String(at + 1).padStart(2, '0')}`;
    const age = 0.6 + at * at * 0.45;
    const isPacked = ['toShip', 'shipped', 'collected'].includes(state);
    // One order that waits, and every rejected one, asks for a size that is sold out by now.
    const isShort = at === 3 || state === 'rejected';
    const lines = Array.from({ length: 2 - (at % 2) + Number(at === 6) }, (_, nth) => {
      const from = chance.between(0, shelf.length - 200);
      const { skuId } = shelf.slice(from).find(({ onHand, free }) => (isShort ? !onHand : free > 3))!;
      const quantity = at % 3 === 0 && nth === 1 ? 2 : 1;
      const rejectReason = state === 'rejected' ? '库存不足' : '';
      return { skuId, quantity, price: byId(db.skus, skuId)!.price, scanned: isPacked ? quantity : 0, rejectReason };
    });
    const consignee = someConsignee(chance);
    const courierId = at === 7 ? '' : chance.pick(db.couriers).id;
    return {
      id: `71${serial}`,
      subOrderId: `72${serial}`,
      orderCode: `EC${hoursAgo(age).slice(2, 10).replaceAll('-', '')}${serial}`,
      storeId,
      state,
      source: sources[at % sources.length]!,
      orderedAt: hoursAgo(age),
      dueAt: hoursAgo(age - 24),
      consignee,
      orderRemark: orderRemarks[at % orderRemarks.length]!,
      clientRemark: clientRemarks[at % clientRemarks.length]!,
      courierId,
      isCourierFixed: at % 5 === 4,
      courierNo: state === 'shipped' || at === 4 ? someParcelNumber(chance, courierId) : '',
      clerkId: isPacked && at !== 2 ? chance.pick(clerks).id : '',
      parcels: 1,
      isOrderPrinted: state !== 'toAccept',
      isWaybillPrinted: state === 'shipped',
      pickup: state === 'collected' ? { name: consignee.contact, tel: consignee.tel, remark: '' } : undefined,
      lines,
    };
  });
}

tables({
  pickOrders: (db) => db.stores.flatMap(({ id, channelId }) => (channelId > 0 ? ordersOf(db, id) : [])),
  rejectReasons: () => ['库存不足', '商品有瑕疵', '商品已被预留', '快递无法送达', '顾客要求取消'],
});
