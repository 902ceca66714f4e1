import { tables, type Database } from '../../server/database';
import { day } from '../../server/days';

/** A place in the mall where a store sells: a floor, or a group of counters. */
export interface Floor {
  id: string;
  storeId: string;
  name: string;
}

/** A promotion of the mall. The mall settles it with the store, so it changes no price here. */
export interface MallActivity {
  id: string;
  storeId: string;
  name: string;
  begin: string;
  end: string;
  /** The least amount of a line, in yuan, for the promotion. */
  minAmount: number;
  /** The mall demands that each line that fits the promotion is sold under it. */
  isMandatory: boolean;
  submittedAt: string;
  /** Empty until the promotion is approved. The store sees it only then. */
  approvedAt: string;
  /** Where the mall takes its share: from each receipt, or from the monthly account. */
  deduction: 'receipt' | 'account';
  memberDiscount: boolean;
  memberPoints: boolean;
  /** Empty: the promotion covers every style. */
  goodsGroupIds: string[];
  /** Paths on the file server. */
  attachments: { path: string; isStyle: boolean }[];
  /** Ids of the users who have read the promotion's notice. */
  readBy: string[];
}

/** A member whose bill comes to `from` yuan may choose up to `pieces` gifts, worth at most `amount` yuan at tag prices. */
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

/** What the mall attached to each activity: two posters and a picture of a style. One activity has no attachments. */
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

  // Only stores that the brand runs itself take part. In Shanghai the mall makes its promotions mandatory.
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
