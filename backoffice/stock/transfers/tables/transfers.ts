import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { random, type Random } from '../../../server/random';

export interface TransferLine {
  id: string;
  skuId: string;
  /** The quantity that is sent; 0 while the size only waits to be filled in. */
  quantity: number;
  /** The received quantity less the sent one. */
  difference: number;
  differenceRemark: string;
  /** Only for a transfer that ships a notice: the id of the notice's line, and the parcel with the goods. */
  orderLineId: string;
  courierName: string;
  courierNo: string;
  remark: string;
}

/** Goods that one store sends to another. */
export interface Transfer {
  id: string;
  /** The transfer's number, as staff read it. */
  code: string;
  fromStoreId: string;
  toStoreId: string;
  state: 'open' | 'shipped' | 'received';
  date: string;
  shippedOn: string;
  receivedOn: string;
  createdBy: string;
  /** These fields hold names from the dictionary, not codes. */
  category: string;
  sellType: string;
  businessSort: string;
  backCalcType: string;
  remark: string;
  receiveRemark: string;
  contact: string;
  tel: string;
  address: string;
  courierId: string;
  courierNo: string;
  /** The id of the notice that the transfer ships; empty for an ordinary transfer. */
  noticeId: string;
  lines: TransferLine[];
}

/** Asks a store to send goods that a customer has ordered elsewhere. */
export interface TransferNotice {
  id: string;
  code: string;
  /** The store that has to send the goods, and the store that gets them. */
  storeId: string;
  toStoreId: string;
  channelOrderId: string;
  date: string;
  remark: string;
  state: 'open' | 'shipped' | 'refused';
  lines: { id: string; skuId: string; quantity: number }[];
}

declare module '../../../server/database' {
  interface Database {
    transfers: Transfer[];
    transferNotices: TransferNotice[];
  }
}

export const codeOf = (prefix: string, date: string, id: string) => prefix + date.slice(2).replaceAll('-', '') + id.slice(-6);

export const newLine = (id: string, skuId: string, quantity = 0): TransferLine => ({
  id,
  skuId,
  quantity,
  difference: 0,
  differenceRemark: '',
  orderLineId: '',
  courierName: '',
  courierNo: '',
  remark: '',
});

export function newTransfer(id: string, fromStoreId: string, toStoreId: string, date = day()): Transfer {
  const empty = { shippedOn: '', receivedOn: '', createdBy: '', category: '', sellType: '', businessSort: '', remark: '' };
  const consignee = { receiveRemark: '', contact: '', tel: '', address: '', courierId: '', courierNo: '', noticeId: '' };
  return {
    ...empty,
    ...consignee,
    id,
    code: codeOf('DB', date, id),
    fromStoreId,
    toStoreId,
    state: 'open',
    date,
    backCalcType: '1',
    lines: [],
  };
}

/** A store other than the one at `place`. `at` chooses which one. */
const another = <T>(stores: T[], place: number, at: number): T =>
  stores[(place + 1 + (at % (stores.length - 1))) % stores.length]!;

/** SKUs of this many styles that a store has in stock. */
function someSkus(stocked: string[][], chance: Random, styles: number): string[] {
  const first = chance.between(0, stocked.length - 1);
  return Array.from({ length: styles }, (_, at) => stocked[(first + at * 11) % stocked.length]!.slice(0, 4)).flat();
}

function stockedStyles(db: Database): Map<string, string[][]> {
  const byStore = new Map<string, Map<string, string[]>>();
  for (const { storeId, skuId, free } of db.stock) {
    if (free < 4) continue;
    const styles = byStore.get(storeId) ?? new Map<string, string[]>();
    byStore.set(storeId, styles);
    const styleId = byId(db.skus, skuId)!.styleId;
    styles.set(styleId, [...(styles.get(styleId) ?? []), skuId]);
  }
  return new Map([...byStore].map(([storeId, styles]) => [storeId, [...styles.values()]]));
}

/** The states of a store's demo transfers, the newest first. */
const plan: Transfer['state'][] = [
  ...(['open', 'open', 'open', 'shipped', 'shipped', 'shipped'] as const),
  ...Array.from({ length: 12 }, () => 'received' as const),
];

const remarks = ['', '畅销尺码补货', '', '', '门店陈列调整', ''];
const shortage = { difference: -1, differenceRemark: '箱内少一件' };

tables({
  transfers(db) {
    const chance = random('transfers');
    const stocked = stockedStyles(db);
    const stores = db.stores.filter(({ kind }) => kind === 'store');
    let serial = 4500000;
    return stores.flatMap((store, place) => {
      const clerks = db.users.filter((user) => user.storeId === store.id && user.enabled && !user.hasLeft);
      return plan.map((state, at): Transfer => {
        const to = another(stores, place, at);
        const age = at < 6 ? at : at * 3 - 10;
        const id = String(++serial);
        const lines = someSkus(stocked.get(store.id)!, chance, 1 + (at % 3)).map((skuId, nth) => ({
          ...newLine(`${id}${nth + 10}`, skuId, chance.between(1, 2)),
          ...(state === 'received' && at % 5 === 2 && nth === 0 && shortage),
        }));
        return {
          ...newTransfer(id, store.id, to.id, day(-age)),
          state,
          shippedOn: state === 'open' ? '' : day(-age),
          receivedOn: state === 'received' ? day(-age + 2) : '',
          createdBy: clerks[at % clerks.length]?.id ?? '',
          category: db.goodsCategories[at % 3]!.name,
          remark: remarks[at % remarks.length]!,
          receiveRemark: state === 'received' && at % 5 === 2 ? '已与发货店确认' : '',
          contact: to.contact,
          tel: to.mobile,
          address: to.address,
          lines,
        };
      });
    });
  },

  transferNotices(db) {
    const chance = random('transferNotices');
    const stocked = stockedStyles(db);
    const stores = db.stores.filter(({ kind }) => kind === 'store');
    let serial = 4700000;
    return stores.flatMap((store, place) =>
      Array.from({ length: 14 }, (_, at): TransferNotice => {
        const id = String(++serial);
        const date = day(-Math.floor(at / 2));
        const skus = someSkus(stocked.get(store.id)!, chance, 1 + (at % 2)).filter((_sku, nth) => nth % 3 === 0);
        return {
          id,
          code: codeOf('TZ', date, id),
          storeId: store.id,
          toStoreId: another(stores, place, at + 1).id,
          channelOrderId: `81${id}`,
          date,
          remark: ['', '顾客急用，请优先处理', ''][at % 3]!,
          state: at < 12 ? 'open' : at === 12 ? 'shipped' : 'refused',
          lines: skus.map((skuId, nth) => ({ id: `${id}${nth + 10}`, skuId, quantity: 1 + (nth % 2) })),
        };
      }),
    );
  },
});
