import { tables } from '../../server/database';
import { day } from '../../server/days';

/** An offer to exchange points for a coupon. */
interface PointsScheme {
  id: string;
  name: string;
  /** The price of one coupon, in points. */
  points: number;
  couponTypeId: string;
}

interface PointsExchange {
  id: string;
  memberId: string;
  schemeId: string;
  couponCodes: string[];
}

/** An offer of free points that members can collect in a store. Each member can collect them `times` times. */
export interface ClaimScheme {
  id: string;
  name: string;
  points: number;
  times: number;
  begin: string;
  /** Empty: the offer has no end. */
  end: string;
}

declare module '../../server/database' {
  interface Database {
    pointsSchemes: PointsScheme[];
    pointsExchanges: PointsExchange[];
    claimSchemes: ClaimScheme[];
    pointsClaims: { schemeId: string; memberId: string; storeId: string }[];
    /** Operations that need a code by SMS from the member, by store. "1002" is the exchange of points for coupons. */
    codedOperations: { id: string; storeId: string }[];
  }
}

tables({
  pointsSchemes: (db) =>
    (
      [
        ['200积分换20元抵值券', 200, '积分兑换20元抵值券'],
        ['450积分换满减券', 450, '满500减50券'],
        ['800积分换9折券', 800, '老友回归9折券'],
        ['1000积分换丝巾', 1000, '到店礼丝巾券'],
        ['1500积分换新品预览券', 1500, '新品预览200元券'],
      ] as const
    ).map(([name, points, coupon], at) => ({
      id: String(9001 + at),
      name,
      points,
      couponTypeId: db.couponTypes.find((type) => type.name === coupon)!.id,
    })),

  pointsExchanges: () => [],

  claimSchemes: () => [
    { id: '9101', name: '到店签到礼', points: 10, times: 3, begin: day(-20), end: day(40) },
    { id: '9102', name: '会员月惊喜积分', points: 50, times: 1, begin: day(-5), end: day(25) },
    { id: '9103', name: '旧衣回收环保积分', points: 30, times: 5, begin: day(-200), end: '' },
    { id: '9104', name: '夏日清凉积分', points: 20, times: 2, begin: day(-120), end: day(-60) },
  ],

  // Every member whose id ends in 1 has collected the points of this offer.
  pointsClaims: (db) =>
    db.members.filter(({ id }) => id.endsWith('1')).map(({ id: memberId, storeId }) => ({ schemeId: '9102', memberId, storeId })),

  codedOperations: () => [{ id: '1002', storeId: '102' }],
});
