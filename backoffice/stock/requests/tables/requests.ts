import { warehousesOf } from '../../../goods/shelves';
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random, type Random } from '../../../server/random';
import { codeOf } from '../../transfers/tables/transfers';

export interface RequestLine {
  skuId: string;
  /** The code for the terms on which the goods are supplied. A SKU can be on a bill several times, with different codes. */
  sellCode: string;
  /** 0 while the size only waits to be filled in. */
  quantity: number;
  remark: string;
}

/**
 * A store's request to its warehouse: for goods ("replenishment"), or to take some back ("return"). A return is approved as soon
 * as it is submitted. Then its goods leave the store on a bill of the kind "shipping".
 */
export interface StockRequest {
  id: string;
  /** The bill's number, as staff read it. */
  code: string;
  kind: 'replenishment' | 'return' | 'shipping';
  /** The store that made the bill. */
  storeId: string;
  fromStoreId: string;
  toStoreId: string;
  /** `category` and `sellType` hold names from the dictionary, not codes. */
  category: string;
  sellType: string;
  /** Only for a return: why the goods go back. */
  type: string;
  remark: string;
  date: string;
  submittedOn: string;
  createdBy: string;
  state: 'open' | 'submitted' | 'closed';
  /** The decision of the store's manager on a submitted replenishment. */
  approval?: 'agreed' | 'refused';
  /** Only for a shipping bill: the id of the return that it ships. */
  returnId: string;
  lines: RequestLine[];
}

declare module '../../../server/database' {
  interface Database {
    stockRequests: StockRequest[];
  }
}

export const replenishmentTypes = ['日常补货', '活动备货', '顾客预订'];
export const shippingTypes = ['退仓', '返修', '换货'];
/** The reasons for a return, by the codes that the phone sends. */
export const returnTypes: Record<string, string> = { 1: '季末退货', 2: '残次退货', 3: '滞销退货' };
export const sellCodes: Record<string, string> = { 10: '正价', 20: '特价', 30: '残次' };

/** The warehouses with which a store trades: those of its region or, if there are none, all warehouses. */
export function partnersOf(db: Database, storeId: string) {
  const near = warehousesOf(
    db,
    db.stores.find(({ id }) => id === storeId)!,
  );
  return near.length ? near : db.stores.filter(({ kind }) => kind === 'warehouse');
}

/** Lines with the SKUs of this many styles that are in stock. */
function someLines(skus: Map<string, string[]>, chance: Random, styles: number, sellCode: string): RequestLine[] {
  const ids = [...skus.keys()];
  const first = chance.between(0, ids.length - 1);
  return Array.from({ length: styles }, (_, at) => skus.get(ids[(first + at * 7) % ids.length]!)!.slice(0, 6)).flatMap((found) =>
    found.map((skuId) => ({ skuId, sellCode, quantity: chance.between(1, 2), remark: '' })),
  );
}

type Made = Pick<StockRequest, 'kind' | 'state'> & { age: number; styles: number; returnId?: string };

const past = (kind: 'replenishment' | 'return', count: number, state: 'submitted' | 'closed'): Made[] =>
  Array.from({ length: count }, (_, at) => ({ kind, state, age: 6 + at * 5, styles: 1 + (at % 4) }));

const plan: Made[] = [
  { kind: 'replenishment', state: 'open', age: 0, styles: 7 },
  { kind: 'replenishment', state: 'open', age: 1, styles: 2 },
  { kind: 'replenishment', state: 'open', age: 3, styles: 1 },
  ...past('replenishment', 13, 'submitted'),
  { kind: 'return', state: 'open', age: 0, styles: 2 },
  { kind: 'return', state: 'open', age: 2, styles: 6 },
  { kind: 'return', state: 'submitted', age: 1, styles: 2 },
  { kind: 'return', state: 'submitted', age: 4, styles: 3 },
  { kind: 'return', state: 'submitted', age: 5, styles: 1 },
  ...past('return', 11, 'closed'),
];

export const prefixes = { replenishment: 'BH', return: 'TH', shipping: 'TF' };

tables({
  stockRequests(db) {
    const chance = random('stockRequests');
    const inStock = new Map(db.stores.map(({ id }) => [id, new Map<string, string[]>()]));
    const styleOf = new Map(db.skus.map(({ id, styleId }) => [id, styleId]));
    for (const { storeId, skuId, free } of db.stock) {
      if (free < 3) continue;
      const [styles, styleId] = [inStock.get(storeId)!, styleOf.get(skuId)!];
      if (styles.has(styleId)) styles.get(styleId)!.push(skuId);
      else styles.set(styleId, [skuId]);
    }
    let serial = 4100000;
    return db.stores
      .filter(({ kind }) => kind === 'store')
      .flatMap(({ id: storeId }) => {
        const warehouse = partnersOf(db, storeId)[0]!.id;
        const clerks = db.users.filter((user) => user.storeId === storeId && user.enabled && !user.hasLeft);
        return plan.map(({ kind, state, age, styles }, at): StockRequest => {
          const id = String(++serial);
          const [fromStoreId, toStoreId] = kind === 'return' ? [storeId, warehouse] : [warehouse, storeId];
          const date = day(-age);
          return {
            id,
            code: codeOf(prefixes[kind], date, id),
            kind,
            storeId,
            fromStoreId,
            toStoreId,
            category: db.goodsCategories[at % 3]!.name,
            sellType: kind === 'return' ? '' : replenishmentTypes[at % 3]!,
            type: kind === 'return' ? String((at % 3) + 1) : '',
            remark: at % 4 === 1 ? '请尽快处理' : '',
            date,
            submittedOn: state === 'open' ? '' : date,
            createdBy: clerks[at % clerks.length]?.id ?? '',
            state,
            approval: kind === 'replenishment' && age > 11 ? (at % 5 ? 'agreed' : 'refused') : undefined,
            returnId: '',
            lines: someLines(inStock.get(fromStoreId)!, chance, styles, kind === 'return' && at % 3 === 1 ? '20' : '10'),
          };
        });
      });
  },
});
