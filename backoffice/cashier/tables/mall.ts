import { tables, type Database } from '../../server/database';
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
  submittedAt: string;
  /** Empty while it waits for approval. The store gets to know of it only then. */
  approvedAt: string;
  /** How the mall keeps back its share: off each receipt, or off the monthly account. */
  deduction: 'receipt' | 'account';
  memberDiscount: boolean;
  memberPoints: boolean;
  /** Empty: it covers every style. */
  goodsGroupIds: string[];
  /** Paths on the file server. */
  attachments: { path: string; isStyle: boolean }[];
  /** Ids of the users who have read its notice. */
  readBy: string[];
}

/** A member whose bill comes to `from` yuan may choose so many gifts, worth `amount` yuan on their tags. */
interface GiftOffer {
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
const activities: [name: string, begin: number, end: number, minAmount: number, goodsGroups: number][] = [
  ['商场会员日', -3, 4, 0, 3],
  ['店庆满额返券', -10, 20, 0, 0],
  ['大额消费抽奖', -10, 20, 2000, 12],
  ['换季清仓节', -60, -30, 0, 2],
  ['新品首发周', 12, 19, 0, 1],
];

/** What the mall sent along: two posters and a style on show. One activity came without. */
const attachments = (db: Database, at: number) =>
  at === 3
    ? []
    : [
        { path: `Attachment/mall-${at}-1.svg`, isStyle: false },
        { path: `Attachment/mall-${at}-2.svg`, isStyle: false },
        { path: db.styleColors[at]!.picture, isStyle: true },
      ];

tables({
  floors: (db) =>
    db.stores.flatMap(({ id: storeId }) => floors.map((name, at) => ({ id: `8${storeId}${at + 1}`, storeId, name }))),

  // Only the stores that the brand runs itself take part; the mall in Shanghai insists on it.
  mallActivities: (db) =>
    db.stores
      .filter(({ kind, manageTypeId }) => kind === 'store' && manageTypeId === '1')
      .flatMap(({ id: storeId }) =>
        activities.map(([name, begin, end, minAmount, goodsGroups], at) => ({
          id: `32${storeId}${at + 1}`,
          storeId,
          name,
          begin: day(begin),
          end: day(end),
          minAmount,
          isMandatory: storeId === '104',
          submittedAt: `${day(begin - 14)} 10:${15 + at}:00`,
          approvedAt: begin > 0 ? '' : `${day(begin - 12)} 16:${20 + at}:00`,
          deduction: at % 2 ? 'account' : 'receipt',
          memberDiscount: at !== 3,
          memberPoints: at !== 2,
          goodsGroupIds: db.goodsGroups.slice(0, goodsGroups).map(({ id }) => id),
          attachments: attachments(db, at),
          readBy: begin < -30 ? db.users.map(({ id }) => id) : [],
        })),
      ),

  giftOffers: (db) => db.stores.map(({ id: storeId }) => ({ storeId, from: 6000, pieces: 2, amount: 1200 })),
});
