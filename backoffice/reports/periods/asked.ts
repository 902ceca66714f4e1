import type { Bill } from '../../cashier/tables/selling';
import { goodsRow, headRow } from '../../orders/rows';
import { newestFirst } from '../../orders/sales';
import { dayText } from '../../server/days';
import { type Ask, Refusal } from '../../server/service';
import { storeOfSales } from '../access';
import { figures, percentOf, round } from '../figures';
import type { Period } from '../sales/periods';
import { placeOf, rankClerks, salesIn, type Scope } from './sales';
import { weeksOf } from './weeks';

const dayOf = (date: string): Period => ({ begin: date, end: date });

/** The month of a date, which has to begin with "yyyy-MM". */
export function monthOf(date: string): Period {
  const [year, month] = date.split('-').map(Number);
  return { begin: `${date.slice(0, 7)}-01`, end: dayText(new Date(year!, month!, 0)) };
}

export const yearOf = (date: string): Period => ({ begin: `${date.slice(0, 4)}-01-01`, end: `${date.slice(0, 4)}-12-31` });

function weekOf({ text, number }: Ask): Period {
  const week = weeksOf(number('year')).find(({ name }) => name === text('week', 'date'));
  if (!week) throw new Refusal('没有这一周');
  return week;
}

/** The days that a call asks for, by the server's types of periods. */
const daysAsked: Record<string, (ask: Ask) => Period> = {
  '1': ({ text }) => dayOf(text('date')),
  '2': weekOf,
  '3': ({ text }) => monthOf(text('date') || `${text('year')}-${text('month')}`),
  '5': ({ text }) => yearOf(text('year', 'date')),
};

/** The sales that the call asks for: the caller's own, or with `role_id` 1 those of the store. */
export function scopeAsked(ask: Ask, dateType: string): Scope {
  const { text, user } = ask;
  const days = daysAsked[dateType]?.(ask);
  if (!days?.begin) throw new Refusal('参数不正确');
  if (text('user_id') !== user.id) throw new Refusal('只能查看自己的业绩');
  return { ...days, storeId: storeOfSales(ask).id, clerkId: text('role_id') === '1' ? '' : user.id };
}

/** For a day or a week: the month to which most of its days belong. */
export function monthAround({ begin, end }: Period): Period {
  const [first, last] = [begin, end].map((day) => new Date(`${day}T12:00`).getTime());
  return monthOf(dayText(new Date((first! + last!) / 2)));
}

export const summaryRow = ({ target, sold, percent }: { target: number; sold: number; percent: number }) => ({
  plan_sums: target,
  bill_ssum: sold,
  differ: round(target - sold),
  percents: percent,
});

/** The clerks ranked by their sales, and the caller's own rank. `amount` is the service's name for the amount. */
export function ranking(ask: Ask, scope: Scope, bills: Bill[], amount: string, ranked = scope) {
  return {
    top: placeOf(ask.db, ranked, bills) || '',
    list: rankClerks(ask.db, scope, bills).map((clerk) => ({
      user_id: clerk.id,
      user_name: clerk.name,
      bill_num: clerk.items,
      [amount]: clerk.amount,
      percent: clerk.percent,
      IS_SELECTED: clerk.id === ask.user.id ? 1 : 0,
    })),
  };
}

/** The sales behind the figures of a day. `goods` is the service's name for the list of their goods. */
export function soldOrders(ask: Ask, scope: Scope, bills: Bill[], goods: string) {
  const sales = salesIn(scope, bills).sort(newestFirst);
  const total = figures(sales, scope.clerkId).amount;
  return sales.map((bill) => {
    const { amount, items } = figures([bill], scope.clerkId);
    const { order_id, order_code, order_setdate, vip_name, clerk_name } = headRow(ask.db, bill);
    return {
      order_id,
      order_code,
      order_setdate,
      vip_name,
      clerk_name,
      BILLSUB_NUMS: items,
      BILLSUB_SSUM: amount,
      SALE_PERCENT: percentOf(amount, total),
      [goods]: bill.lines.map(({ skuId, quantity }) => ({ ...goodsRow(ask, skuId), billsub_nums: quantity })),
    };
  });
}
