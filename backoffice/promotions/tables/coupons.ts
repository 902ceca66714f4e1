import { tables, type Database } from '../../server/database';
import { day, dayText } from '../../server/days';
import { random } from '../../server/random';

/** 'cash' takes an amount off the bill, 'voucher' pays like money, 'discount' lowers prices by a rate, 'gift' buys a present. */
type CouponKind = 'cash' | 'voucher' | 'discount' | 'gift';

export interface CouponType {
  id: string;
  /** The code by which staff know the type. */
  code: string;
  name: string;
  groupId: string;
  kind: CouponKind;
  /** In yuan; for a discount coupon the rate, such as 0.85. */
  value: number;
  /** The least amount of a bill on which the coupon can be used, in yuan. */
  minAmount: number;
  /** The largest number of pieces that a discount coupon makes cheaper; undefined: any number. */
  mostPieces?: number;
  remark: string;
  /** How long a coupon is valid: 0 for `days` days from its issue, 1 until `validTo`, 2 from `validFrom` to `validTo`. */
  validity: 0 | 1 | 2;
  days: number;
  validFrom: string;
  validTo: string;
  /** The customers who can use the coupon: 0 all, 1 members, 2 walk-in customers, 3 only the member who got it. */
  range: 0 | 1 | 2 | 3;
  /** The member has to confirm the use with a code by SMS. */
  needsCode: boolean;
}

/** A coupon that was issued to a member. */
export interface Coupon {
  code: string;
  typeId: string;
  memberId: string;
  /** The store that issued the coupon; "0" is head office. */
  storeId: string;
  issuedOn: string;
  /** The first and the last day on which the coupon is valid, worked out from its type. */
  validFrom: string;
  validTo: string;
  /** When and on which bill the coupon was used; both empty until then. */
  usedAt: string;
  billId: string;
}

declare module '../../server/database' {
  interface Database {
    couponTypes: CouponType[];
    coupons: Coupon[];
  }
}

const forDays = (days: number) => ({ validity: 0 as const, days, validFrom: '', validTo: '' });
const until = (last: number) => ({ validity: 1 as const, days: 0, validFrom: '', validTo: day(last) });
const between = (first: number, last: number) => ({ validity: 2 as const, days: 0, validFrom: day(first), validTo: day(last) });

function couponTypes(): CouponType[] {
  const types: (Pick<CouponType, 'name' | 'kind' | 'value' | 'validity' | 'days' | 'validFrom' | 'validTo'> &
    Partial<CouponType>)[] = [
    { name: '新会员30元券', kind: 'cash', value: 30, ...forDays(90), range: 3 },
    { name: '满500减50券', kind: 'cash', value: 50, minAmount: 500, ...until(45), remark: '单笔满500元可用\n不找零，不兑现' },
    {
      name: '生日100元券',
      kind: 'cash',
      value: 100,
      ...forDays(60),
      range: 3,
      needsCode: true,
      remark: '限本人使用，需短信验证',
    },
    { name: '积分兑换20元抵值券', kind: 'voucher', value: 20, ...forDays(180), range: 1 },
    { name: '售后关怀80元抵值券', kind: 'voucher', value: 80, ...forDays(120), range: 3, needsCode: true },
    { name: '会员日85折券', kind: 'discount', value: 0.85, ...between(-20, 3), range: 1, remark: '每单限用一张折扣券' },
    {
      name: '老友回归9折券',
      kind: 'discount',
      value: 0.9,
      ...forDays(45),
      range: 3,
      mostPieces: 3,
      remark: '每单限用一张折扣券，最多3件商品',
    },
    { name: '到店礼丝巾券', kind: 'gift', value: 0, ...until(60), range: 1, remark: '凭券到店领取丝巾一条' },
    { name: '亲友分享40元券', kind: 'cash', value: 40, ...until(90), range: 2, remark: '转赠亲友，限非会员使用' },
    {
      name: '新品预览200元券',
      kind: 'cash',
      value: 200,
      minAmount: 1500,
      ...between(7, 21),
      range: 1,
      remark: '单笔满1500元可用',
    },
    { name: '周年庆60元券', kind: 'cash', value: 60, ...between(-75, -45) },
    { name: '换季8折券', kind: 'discount', value: 0.8, ...until(-10), range: 1 },
  ];
  return types.map((type, at) => ({
    id: String(4101 + at),
    code: `YH${String(at + 1).padStart(3, '0')}`,
    groupId: type.range === 3 ? '42' : '41',
    minAmount: 0,
    remark: '全场正价商品可用',
    range: 0,
    needsCode: false,
    ...type,
  }));
}

/** A coupon of this type as it is issued on that day. */
function newCoupon(type: CouponType, issue: Pick<Coupon, 'code' | 'memberId' | 'storeId' | 'issuedOn'>): Coupon {
  const [year, month, date] = issue.issuedOn.split('-').map(Number);
  const validTo = type.validTo || dayText(new Date(year, month - 1, date + type.days));
  return { ...issue, typeId: type.id, validFrom: type.validFrom || issue.issuedOn, validTo, usedAt: '', billId: '' };
}

/** Gives a member a coupon of this type today. */
export function issueCoupon(db: Database, type: CouponType, memberId: string, storeId: string): Coupon {
  const coupon = newCoupon(type, { code: `6600${db.newId()}`, memberId, storeId, issuedOn: day() });
  db.coupons.push(coupon);
  return coupon;
}

/** A coupon whose first day is still to come counts as unused. */
export const couponState = ({ usedAt, validTo }: Coupon): 'unused' | 'used' | 'expired' =>
  usedAt ? 'used' : validTo < day() ? 'expired' : 'unused';

/** The first member of each store has a coupon of every type, and some used ones. The other members have a few random ones. */
function issueCoupons(db: Database): Coupon[] {
  const chance = random('coupons');
  const purchases = new Map<string, Database['bills']>();
  for (const bill of db.bills.filter(({ state, type }) => state === 'settled' && type === 18)) {
    if (!purchases.has(bill.memberId)) purchases.set(bill.memberId, []);
    purchases.get(bill.memberId)!.push(bill);
  }
  const coupons: Coupon[] = [];

  for (const [at, member] of db.members.entries()) {
    const issue = (type: CouponType, on: string) => {
      const issuedOn = type.validTo && type.validTo < on ? type.validTo : on;
      const storeId = type.range === 3 ? member.storeId : '0';
      const coupon = newCoupon(type, { code: String(6600100001 + coupons.length), memberId: member.id, storeId, issuedOn });
      coupons.push(coupon);
      return coupon;
    };
    if (!member.cardNo) continue;
    const holdsAll = at < 12;
    const types = holdsAll ? db.couponTypes : db.couponTypes.filter(() => chance.chance(at < 600 ? 0.2 : 0.03));
    for (const type of types) {
      const issuedOn = day(-chance.between(0, holdsAll ? 30 : 150));
      issue(type, issuedOn < member.joinedOn ? member.joinedOn : issuedOn);
    }
    for (const { id, soldAt } of purchases.get(member.id)?.slice(0, 2) ?? []) {
      if (!holdsAll && !chance.chance(0.25)) continue;
      const type = chance.pick(db.couponTypes.filter(({ validity }) => validity === 0));
      Object.assign(issue(type, soldAt.slice(0, 10)), { usedAt: soldAt, billId: id });
    }
  }
  return coupons;
}

tables({ couponTypes, coupons: issueCoupons });
