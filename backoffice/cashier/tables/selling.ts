import { tables, type Database } from '../../server/database';
import { day } from '../../server/days';
import { enrolMembers, type Member } from '../../members/tables/members';
import { purchases } from '../../reports/figures';
import { appraise } from '../../members/standing';
import type { Style } from '../../goods/tables/goods';
import { byId } from '../../server/lookup';
import { clerkRole, managerRole } from '../../clerks/tables/people';
import type { Delivery } from './addresses';
import { random } from '../../server/random';

export interface BillLine {
  id: string;
  skuId: string;
  /** Below 0: the goods come back. */
  quantity: number;
  /** Yuan for one piece: on the tag, and as sold. */
  tagPrice: number;
  price: number;
  isGift?: boolean;
  /** The goods come back from an earlier sale. */
  isReturn: boolean;
  /** The line of the earlier sale. */
  soldLineId?: string;
  remark?: string;
  floorId?: string;
  clerkId?: string;
  /** Replaces `clerkId` where the store credits several clerks with the sale of a SKU. */
  clerkShares?: ClerkShare[];
  mallActivityId?: string;
  /** The shipping store, if one was assigned: "0" this store, "1" another local store, "2" a store of any channel. */
  sentBy?: string;
  /** The store that sends the goods which the bill's own store lacks. */
  shippingStoreId?: string;
  /** One of the `receivingAddresses`. */
  addressId?: string;
}

export interface BillPayment {
  payType: string;
  amount: number;
}

export interface ClerkShare {
  clerkId: string;
  /** The percentages of all clerks of a bill make 100. */
  percent: number;
}

/** A sale. An open cashier bill becomes a sale when it is settled; only settled bills count in figures. */
export interface Bill {
  id: string;
  code: string;
  state: 'open' | 'parked' | 'settled';
  /** 0 normal, 1 part return, 3 full return, 10 and 20 exchange, 18 opened by this app. */
  type: number;
  /** 0 normal sale, 1 entry of a past sale, 2 presale without stock. */
  mode: number;
  soldAt: string;
  storeId: string;
  /** Empty: the bill's own store sells. */
  sellingStoreId: string;
  /** Somebody has chosen the selling store, even if it is the bill's own. */
  isSellerChosen?: boolean;
  /** Empty: a walk-in customer. */
  memberId: string;
  lines: BillLine[];
  payments: BillPayment[];
  clerkShares: ClerkShare[];
  /** True while the bill is at the checkout. */
  locked: boolean;
  /** The user who has the bill at the checkout, and when she last did something with it, in milliseconds since 1970. */
  lockedBy?: string;
  lockedAt?: number;
  remark: string;
  shiftId?: string;
  sellTypeCode?: string;
  reason?: string;
  reasonDetail?: string;
  noMemberDiscount?: boolean;
  noPoints?: boolean;
  /** The earlier bill whose goods come back. */
  soldBillId?: string;
  /** The user who has put the returned goods on the bill. */
  returnedBy?: string;
  parkedRemark?: string;
  parkedSign?: string;
  /** The distributor who served the customer. */
  distributorId?: string;
  /** The user who took the money, where that is known. */
  cashierId?: string;
  /** The customer paid in the app, not at the counter. */
  paidInApp?: boolean;
  /** The prices include the member's birthday offer. */
  birthdayOffer?: boolean;
  /** The prices that the promotion chosen by the clerk has changed. */
  promotedPrices?: { lineId: string; before: number; after: number }[];
  /** The member who has agreed to pay with points or from the wallet, and the number of points that pay. */
  payerId?: string;
  cashedPoints?: number;
  /** The coupons on the bill, and those that the member has confirmed with a code by SMS. */
  couponCodes?: string[];
  verifiedCoupons?: string[];
  /** The stored-value cards on the bill, with the yuan that each card pays. */
  cards?: { id: string; amount: number }[];
  /** The member's points that lower the tag price, by a yuan each. */
  tagPoints?: number;
  delivery?: Delivery;
}

const payTypes = ['WXPAY', 'WXPAY', 'WXPAY', 'WXPAY', 'ALIPAY', 'ALIPAY', 'BANKCARD', 'CASH'];
const rates = [1, 1, 1, 1, 0.95, 0.9, 0.88, 0.8];
/** How much each store sells, compared with the others. */
const sizes = [9, 7, 5, 9, 6, 7, 3, 8, 5, 6, 7, 4];

/**
 * How busy the stores were `ago` days ago. Around today and a year before it is always high season, so that recent lists are
 * full. The days between are quiet: they keep the number of bills low, since all figures run through all bills.
 */
function busyness(ago: number): number {
  const sinceToday = ago % 365;
  const season = sinceToday < 60 ? 0.8 : sinceToday < 120 || sinceToday >= 300 ? 0.35 : 0.18;
  return ago < 365 ? season : season * 0.9;
}

function sellGoods(db: Database, members: Member[]): Bill[] {
  const chance = random('bills');
  const stores = db.stores.filter((store) => store.kind === 'store');
  const skus = new Map(db.skus.map((sku) => [sku.id, sku]));
  const tagPrices = new Map(db.styles.map((style) => [style.id, style.tagPrice]));
  const shelves = stores.map((store) => db.stock.filter((row) => row.storeId === store.id).map((row) => skus.get(row.skuId)!));
  const customers = stores.map((store) => members.filter((member) => member.storeId === store.id));
  const staff = stores.map((store) => db.users.filter((user) => user.storeId === store.id && user.enabled && !user.hasLeft));

  const bills: Bill[] = [];
  const today = new Date();
  // Today's sales lie between the opening hour and now; before opening, between midnight and now.
  const minutesToday = today.getHours() * 60 + today.getMinutes();
  const openedToday = minutesToday > 600 ? 600 : 0;

  // Two years of sales reach back to 1 January of last year on any day, so that yearly figures are alike in January and December.
  // The loop starts from today, so that the ids of recent bills never change.
  for (let ago = 0; ago <= 730; ago++) {
    const text = day(-ago);
    for (const [at, store] of stores.entries()) {
      const count = Math.floor(sizes[at]! * busyness(ago) + chance.next());
      const present = staff[at]!.filter(({ hiredOn }) => hiredOn <= text);
      const clerks = present.filter(({ roleIds }) => roleIds.includes(clerkRole));
      const manager = present.find(({ roleIds }) => roleIds.includes(managerRole));
      for (let nth = 0; nth < count; nth++) {
        const id = String(600001 + bills.length);
        const minutes =
          ago === 0
            ? openedToday + Math.floor(((minutesToday - openedToday) * nth) / count)
            : 600 + Math.floor((720 * (nth + chance.next())) / count);

        const isReturn = chance.chance(0.03);
        const lines: BillLine[] = [];
        let sum = 0;
        for (let left = chance.between(1, 4) === 4 ? 4 : chance.between(1, 2); left > 0; left--) {
          // The first goods on the shelf sell best.
          const sku = shelves[at]![Math.floor(chance.next() ** 2 * shelves[at]!.length)]!;
          const price = Math.round(sku.price * chance.pick(rates));
          const quantity = (chance.chance(0.06) ? 2 : 1) * (isReturn ? -1 : 1);
          lines.push({
            id: `${id}${lines.length + 1}`,
            skuId: sku.id,
            quantity,
            tagPrice: tagPrices.get(sku.styleId)!,
            price,
            isReturn,
          });
          sum += price * quantity;
        }

        // One member in eight never buys; others stopped 90, 180 or 365 days ago. Returns count for no member, so that no member
        // gets back more than was bought.
        const position = Math.floor(chance.next() ** 1.6 * customers[at]!.length);
        const quiet = [0, 0, 0, 0, 90, 180, 365, Infinity][position % 8]!;
        const customer = customers[at]![position]!;
        const isMember = chance.chance(0.85) && !isReturn && ago >= quiet && customer.joinedOn <= text;

        const first = Math.floor(chance.next() ** 1.3 * clerks.length);
        const shared = chance.chance(0.08);
        // Managers have less time for customers.
        const seller = manager && bills.length % 9 === 0 ? manager : clerks[first]!;
        bills.push({
          id,
          code: `${store.code}${text.slice(2, 4)}${text.slice(5, 7)}${text.slice(8)}${String(nth + 1).padStart(3, '0')}`,
          state: 'settled',
          type: isReturn ? 3 : 18,
          mode: 0,
          soldAt: `${text} ${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}:00`,
          storeId: store.id,
          sellingStoreId: '',
          memberId: isMember ? customer.id : '',
          lines,
          payments: [{ payType: chance.pick(payTypes), amount: sum }],
          clerkShares: shared
            ? [
                { clerkId: seller.id, percent: 60 },
                { clerkId: clerks[(first + 1) % clerks.length]!.id, percent: 40 },
              ]
            : [{ clerkId: seller.id, percent: 100 }],
          locked: false,
          remark: '',
        });
      }
    }
  }
  return bills;
}

/** Two customers of the first store had their goods put aside yesterday. */
function parkBills(sales: Bill[]): Bill[] {
  const remarks = ['顾客下班后来付款', '等家人到店一起试穿'];
  const models = sales
    .filter(({ storeId, type, soldAt }) => storeId === '101' && type === 18 && soldAt.startsWith(day(-1)))
    .slice(-remarks.length);
  return remarks.map((parkedRemark, at) => {
    const id = String(590001 + at);
    const lines = models[at]!.lines.map((line, nth) => ({ ...line, id: `${id}${nth + 1}` }));
    const parked = { state: 'parked' as const, parkedRemark, parkedSign: at ? '' : '13857102266' };
    return {
      ...models[at]!,
      ...parked,
      id,
      code: id,
      lines,
      memberId: '',
      payments: [],
      clerkShares: [{ clerkId: '3001', percent: 100 }],
    };
  });
}

/** Two more parked bills, which can't simply be sold: promotions compete for one, the other has to be paid at the counter. */
function parkPuzzles(db: Database, [model]: Bill[]): Bill[] {
  const stocked = db.stock.filter(({ storeId, free }) => storeId === '101' && free > 3).map(({ skuId }) => byId(db.skus, skuId)!);
  const firstOf = (suits: (style: Style) => unknown) => stocked.find(({ styleId }) => suits(byId(db.styles, styleId)!))!;
  const [coat, knit, set] = [
    firstOf(({ classCode }) => classCode === 'DY'),
    firstOf(({ classCode }) => classCode === 'ZZ'),
    firstOf(({ isSet }) => isSet),
  ];
  const wishes = { '大衣配针织衫，问清活动再来付款': [coat, knit], '两件套，等收银台结账': [set] };
  return Object.entries(wishes).map(([parkedRemark, skus], at) => {
    const id = String(590011 + at);
    const lines = skus.map(({ id: skuId, styleId, price }, nth) => ({
      id: `${id}${nth + 1}`,
      skuId,
      quantity: 1,
      tagPrice: byId(db.styles, styleId)!.tagPrice,
      price,
      isReturn: false,
    }));
    return { ...model!, id, code: id, lines, parkedRemark, parkedSign: '' };
  });
}

/** Sales to companies that buy clothes for their staff: the few sales of ten thousand yuan and more. */
function sellToCompanies(sales: Bill[]): Bill[] {
  const remark = '企业团购';
  return [-1, -2, -9, -24].flatMap((ago, nth) =>
    sales
      .filter(({ storeId, type, soldAt }) => Number(storeId) % 3 === (2 + nth) % 3 && type === 18 && soldAt.startsWith(day(ago)))
      // Only for dear goods such as coats and suits, of which a dozen is enough.
      .filter(({ lines }) => lines[0]!.price >= 500)
      .filter(({ storeId }, at, all) => all.findIndex((bill) => bill.storeId === storeId) === at)
      .map((model, at) => {
        const id = String(580001 + nth * 100 + at);
        const line = { ...model.lines[0]!, id: `${id}1` };
        line.quantity = Math.ceil((10_500 + nth * 900) / line.price);
        const payments = [{ payType: 'BANKCARD', amount: line.quantity * line.price }];
        return { ...model, id, code: `${model.code.slice(0, -3)}9${nth}1`, memberId: '', lines: [line], payments, remark };
      }),
  );
}

/**
 * Four customers of a quiet store have come back: the first returned a part, the second everything, the third exchanged a piece,
 * and the fourth exchanged one and then returned the new one.
 */
function bringBack(sales: Bill[]): Bill[] {
  const plans = [
    [9, 3],
    [26, 1],
    [5, 2],
    [30, 27, 25],
  ];
  return plans.flatMap(([soldAgo, ...later], nth) => {
    const sold = sales.find(({ storeId, type, soldAt }) => storeId === '107' && type === 18 && soldAt.startsWith(day(-soldAgo!)));
    let former = sold;
    return later.flatMap((ago, at) => {
      if (!former) return [];
      const id = String(570001 + nth * 10 + at);
      const isExchange = nth === 2 || (nth === 3 && at === 0);
      const [given] = former.lines.filter(({ quantity }) => quantity > 0);
      const taken = nth === 1 ? former.lines : [given!];
      const back = taken.map((line, place) => ({
        ...line,
        id: `${id}${place + 1}`,
        quantity: -line.quantity,
        isReturn: true,
        soldLineId: line.id,
      }));
      // In an exchange, the new piece costs a little more.
      const other = { ...given!, id: `${id}9`, price: given!.price + 60 };
      const lines = isExchange ? [...back, other] : back;
      const amount = lines.reduce((sum, { quantity, price }) => sum + quantity * price, 0);
      const bill: Bill = {
        ...former,
        id,
        code: `${former.code.slice(0, 4)}${day(-ago).slice(2).replaceAll('-', '')}8${nth}${at}`,
        type: isExchange ? 20 : nth === 1 ? 3 : 1,
        soldAt: `${day(-ago)} 16:20:00`,
        soldBillId: former.id,
        lines,
        payments: [{ payType: former.payments[0]!.payType, amount }],
      };
      former = bill;
      return bill;
    });
  });
}

/** One mobile payment, for a bill, a wallet top-up or a stored-value card. */
export interface Payment {
  id: string;
  billId: string;
  storeId: string;
  payType: string;
  amount: number;
  state: 'waiting' | 'paying' | 'paid';
  /** While the customer is paying: when she will have confirmed the payment, in milliseconds since 1970. */
  confirmedAt?: number;
  /** If the customer can pay through a link: when it was opened, and the number of Alipay's order if there is one. */
  link?: { openedAt: number; tradeNo?: string };
}

declare module '../../server/database' {
  interface Database {
    /** Members and bills are made together, since a member's points and card depend on the purchases. */
    history: { members: Member[]; bills: Bill[] };
    members: Member[];
    bills: Bill[];
    payments: Payment[];
  }
}

tables({
  history(db) {
    const members = enrolMembers(db);
    const sales = sellGoods(db, members);
    const bills = [...sales, ...bringBack(sales)];
    const bought = purchases(bills);
    for (const member of members) {
      const own = bought.get(member.id);
      if (!own) continue;
      member.points = Math.max(0, Math.floor(own.amount));
      // Clerks follow their best customers.
      if (member.clerkId && own.amount >= 6000) member.followerIds = [member.clerkId];
      appraise(db, member, own);
    }
    const parked = parkBills(sales);
    return { members, bills: [...bills, ...sellToCompanies(sales), ...parked, ...parkPuzzles(db, parked)] };
  },

  members: (db) => db.history.members,
  bills: (db) => db.history.bills,
  payments: () => [],
});
