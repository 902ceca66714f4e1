import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import { codeOf } from '../../transfers/tables/transfers';

/** The counted quantity of a SKU and the quantity in the books, at the time of the comparison. */
export interface Comparison {
  skuId: string;
  booked: number;
  inTransit: number;
  counted: number;
}

/** A stock-take: one count of a store's goods. */
export interface Stocktake {
  id: string;
  /** The bill's number, as staff read it. */
  code: string;
  storeId: string;
  /** After "submitted", head office only reviews the stock-take; the stock doesn't change any more. */
  state: 'counting' | 'compared' | 'confirmed' | 'submitted' | 'reviewed';
  /** In a full count, goods that nobody has counted count as missing. */
  isFull: boolean;
  date: string;
  /** A code of `goodsCategories`; empty until the head is saved. */
  category: string;
  remark: string;
  /** The users are stored by their ids. */
  createdBy: string;
  createdAt: string;
  confirmedBy: string;
  confirmedAt: string;
  submittedBy: string;
  submittedAt: string;
  counts: { skuId: string; quantity: number }[];
  comparisons: Comparison[];
  comparedAt: string;
  /** True when goods were counted after the comparison, or when another stock-take has corrected the stock since. */
  isOutdated: boolean;
  /** True when a user has accepted that goods promised to customers will be missing. */
  acceptsShortage: boolean;
}

declare module '../../../server/database' {
  interface Database {
    stocktakes: Stocktake[];
  }
}

export function newStocktake(id: string, storeId: string, date: string, createdBy: string, createdAt: string): Stocktake {
  const nobody = { confirmedBy: '', confirmedAt: '', submittedBy: '', submittedAt: '', comparedAt: '' };
  return {
    ...nobody,
    id,
    code: codeOf('PD', date, id),
    storeId,
    state: 'counting',
    isFull: false,
    date,
    category: '',
    remark: '',
    createdBy,
    createdAt,
    counts: [],
    comparisons: [],
    isOutdated: false,
    acceptsShortage: false,
  };
}

/** The states of a store's demo stock-takes, with their age in days. */
const plan: [Stocktake['state'], number][] = [
  ['counting', 0],
  ['counting', 1],
  ['compared', 7],
  ['confirmed', 8],
  ['confirmed', 9],
  ...Array.from({ length: 13 }, (_, at): [Stocktake['state'], number] => [at < 3 ? 'submitted' : 'reviewed', 12 + at * 9]),
];

const remarks = ['', '当季新品抽盘', '', '橱窗与仓库一起盘', '', ''];

/** The goods that the store has in stock, in one list for each style. */
function shelvesOf(db: Database, storeId: string) {
  const shelves = new Map<string, Database['stock']>();
  for (const shelf of db.stock) {
    if (shelf.storeId !== storeId || shelf.onHand < 2) continue;
    const style = shelf.skuId.slice(0, 8);
    shelves.set(style, [...(shelves.get(style) ?? []), shelf]);
  }
  return [...shelves.values()];
}

tables({
  stocktakes(db) {
    const chance = random('stocktakes');
    let serial = 4300000;
    return db.stores
      .filter(({ kind }) => kind === 'store')
      .flatMap((store) => {
        const styles = shelvesOf(db, store.id);
        const clerks = db.users.filter((user) => user.storeId === store.id && user.enabled && !user.hasLeft);
        const first = chance.between(0, styles.length - 1);
        return plan.map(([state, age], at): Stocktake => {
          const id = String(++serial);
          const time = (hour: string) => `${day(-age)} ${hour}`;
          const by = (step: number) => clerks[(at + step) % clerks.length]?.id ?? '';
          const shelves = Array.from(
            { length: 2 + (at % 3) },
            (_, nth) => styles[(first + at * 5 + nth) % styles.length]!,
          ).flat();
          // The last confirmed stock-take lacks a piece that is promised to a customer.
          const promised = at === 4 ? db.stock.find((one) => one.storeId === store.id && one.onHand > one.free) : undefined;
          const comparisons = [...(promised ? [promised] : []), ...shelves].map(({ skuId, onHand, inTransit }, nth) => ({
            skuId,
            booked: onHand,
            inTransit,
            counted: promised && !nth ? 0 : onHand + (nth % 4 === 1 && at % 4 ? [-1, 1, -2][at % 3]! : 0),
          }));
          const isCompared = state !== 'counting';
          const isConfirmed = isCompared && state !== 'compared';
          const isSubmitted = isConfirmed && state !== 'confirmed';
          return {
            ...newStocktake(id, store.id, day(-age), by(0), time('10:05:00')),
            state,
            isFull: isSubmitted && at % 6 === 5,
            category: db.goodsCategories[at % 3]!.code,
            remark: remarks[at % remarks.length]!,
            counts: comparisons.map(({ skuId, counted }) => ({ skuId, quantity: counted })),
            ...(isCompared && { comparisons, comparedAt: time('14:05:00') }),
            ...(isConfirmed && { confirmedBy: by(1), confirmedAt: time('14:30:00') }),
            ...(isSubmitted && { submittedBy: by(1), submittedAt: time('15:10:00') }),
          };
        });
      });
  },
});
