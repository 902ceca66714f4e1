import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import { codeOf } from '../../transfers/tables/transfers';

/** How the count of a SKU and the books stood when they were compared. */
export interface Comparison {
  skuId: string;
  booked: number;
  inTransit: number;
  counted: number;
}

/** One count of a store's goods. */
export interface Stocktake {
  id: string;
  /** The number that people read. */
  code: string;
  storeId: string;
  /** Head office looks at what was submitted, and the stock stays as it is then. */
  state: 'counting' | 'compared' | 'confirmed' | 'submitted' | 'reviewed';
  /** Of a full count, what nobody has counted isn't there. */
  isFull: boolean;
  date: string;
  /** A code of `goodsCategories`; empty until the head is saved. */
  category: string;
  remark: string;
  /** Ids of users, and times. */
  createdBy: string;
  createdAt: string;
  confirmedBy: string;
  confirmedAt: string;
  submittedBy: string;
  submittedAt: string;
  counts: { skuId: string; quantity: number }[];
  comparisons: Comparison[];
  comparedAt: string;
  /** Something was counted, or another stock-take has corrected the stock, after the comparison. */
  isOutdated: boolean;
  /** Somebody has said that the bill may go out although the stock then lacks goods that are promised. */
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

/** A store's stock-takes with their age in days. */
const plan: [Stocktake['state'], number][] = [
  ['counting', 0],
  ['counting', 1],
  ['compared', 7],
  ['confirmed', 8],
  ['confirmed', 9],
  ...Array.from({ length: 13 }, (_, at): [Stocktake['state'], number] => [at < 3 ? 'submitted' : 'reviewed', 12 + at * 9]),
];

const remarks = ['', '当季新品抽盘', '', '橱窗与仓库一起盘', '', ''];

/** What the store holds, a list a style colour. */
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
          // The last confirmed bill lacks a piece that somebody has been promised.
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
