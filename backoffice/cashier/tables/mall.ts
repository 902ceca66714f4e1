import { tables } from '../../server/database';
import { day } from '../../server/days';

/** Where in the mall a store sells: a floor, or a group of counters. */
export interface Floor {
  id: string;
  storeId: string;
  name: string;
}

/** A promotion of the mall in which a store sells. The mall settles it with the store, so it changes no price here. */
export interface MallActivity {
  id: string;
  storeId: string;
  name: string;
  begin: string;
  end: string;
  /** It takes lines that come to this much, in yuan. */
  minAmount: number;
  /** The mall wants to know of each line that it could take under which activity it was sold. */
  isMandatory: boolean;
}

/** A member whose bill comes to `from` yuan may choose so many gifts, worth `amount` yuan on their tags. */
export interface GiftOffer {
  storeId: string;
  from: number;
  pieces: number;
  amount: number;
}

declare module '../../server/database' {
  interface Database {
    floors: Floor[];
    mallActivities: MallActivity[];
    giftOffers: GiftOffer[];
  }
}

const floors = ['1F 精品馆', '2F 女装馆', '3F 生活馆', 'B1 特卖场'];
const activities: [name: string, begin: number, end: number, minAmount: number][] = [
  ['商场会员日', -3, 4, 0],
  ['店庆满额返券', -10, 20, 0],
  ['大额消费抽奖', -10, 20, 2000],
  ['换季清仓节', -60, -30, 0],
];

tables({
  floors: (db) =>
    db.stores.flatMap(({ id: storeId }) => floors.map((name, at) => ({ id: `8${storeId}${at + 1}`, storeId, name }))),

  // Only the stores that the brand runs itself take part; the mall in Shanghai insists on it.
  mallActivities: (db) =>
    db.stores
      .filter(({ kind, manageTypeId }) => kind === 'store' && manageTypeId === '1')
      .flatMap(({ id: storeId }) =>
        activities.map(([name, begin, end, minAmount], at) => ({
          id: `32${storeId}${at + 1}`,
          storeId,
          name,
          begin: day(begin),
          end: day(end),
          minAmount,
          isMandatory: storeId === '104',
        })),
      ),

  giftOffers: (db) => db.stores.map(({ id: storeId }) => ({ storeId, from: 6000, pieces: 2, amount: 1200 })),
});
