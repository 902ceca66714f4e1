/*
 * Reports how many coupons were issued and used in a period and what the bills with used coupons
 * brought in. Both calls start from `couponsAsked`, split the coupons into groups and let `useOf`
 * make one row of each group, which `pageOf` then sorts and pages. The first call groups by type,
 * the second takes one type and groups by company, store or member.
 */
import { type Coupon, type CouponType } from '../../../promotions/tables/coupons';
import { figures, round } from '../../../reports/figures';
import type { Database } from '../../../server/database';
import { byId, groupBy } from '../../../server/lookup';
import { service, type Ask } from '../../../server/service';
import { share } from '../../analysis/behind';

/** The code by which head office knows a coupon type. The types are numbered in order. */
const codeOf = ({ couponTypes }: Database, type: CouponType) => `Q${String(1562 + couponTypes.indexOf(type)).padStart(8, '0')}`;

/** The coupons that the call asks for. A coupon counts for the store of the member who got it. */
function couponsAsked(ask: Ask): Coupon[] {
  const stores = new Set(ask.stores().map(({ id }) => id));
  const { db, during } = ask;
  // One of the two dates is enough: a coupon issued in May and used in June belongs to the figures
  // of both months.
  return db.coupons.filter(
    ({ memberId, issuedOn, usedAt }) =>
      stores.has(byId(db.members, memberId)!.storeId) && (during(issuedOn) || (usedAt && during(usedAt))),
  );
}

function useOf({ db, during }: Ask, type: CouponType, coupons: Coupon[]) {
  // Issue and use are counted apart, each by its own date. Coupons from earlier periods can
  // therefore make `used_count` larger than `issue_count`.
  const issued = coupons.filter(({ issuedOn }) => during(issuedOn)).length;
  const used = coupons.filter(({ usedAt }) => usedAt && during(usedAt));
  // Two coupons on one bill must not count its sale twice, hence the set. Ids without a bill drop
  // out.
  const bills = [...new Set(used.map(({ billId }) => billId))].flatMap((id) => byId(db.bills, id) ?? []);
  const sold = figures(bills);
  // Without issued coupons or bills there is nothing to divide by, and the rate is an empty text
  // instead of 0.
  return {
    coupontype_id: codeOf(db, type),
    coupontype_name: type.name,
    issue_count: issued,
    used_count: used.length,
    user_rate: issued ? share(used.length, issued) : '',
    sale_bill: sold.bills,
    sale_sum: sold.amount,
    discount_rate: sold.bills ? round(sold.avgRate * 100) : '',
  };
}
/**
 * Taken from `useOf`, so the compiler notices when a column for sorting loses its field.
 */
type Use = ReturnType<typeof useOf>;

const pageOf = <T extends Use>(ask: Ask, rows: T[]) =>
  ask.page(
    ask.sorted(rows, {
      1: (row) => row.issue_count,
      2: (row) => row.used_count,
      // An empty rate becomes 0 here and sorts together with real zeros.
      3: (row) => Number(row.user_rate),
      4: (row) => row.sale_bill,
      5: (row) => row.sale_sum,
      6: (row) => Number(row.discount_rate),
    }),
  );

const keys = 'user_id beg_date end_date pageIndex pageSize order_column order_type check_name dealer_ids depot_ids';

service(
  'MiraBrelService.coupon.QueryCouponListService',
  {
    form: 'invoke',
    keys: `${keys} depot_check_name manage_typeId coupontype_ids?`,
    whose: { coupontype_ids: 'anybody: all stores have the same coupons' },
  },
  (ask) => {
    const { db, params, period } = ask;
    const byType = groupBy(couponsAsked(ask), ({ typeId }) => typeId);
    const wanted = ask.list('coupontype_ids');
    /** When the call sends an empty list of types, the types that were valid in the period count. */
    const isUsual = (type: CouponType) =>
      wanted.length ? wanted.includes(codeOf(db, type)) : !type.validTo || type.validTo >= period.begin;
    // If the key `coupontype_ids` is absent, all types with coupons count. If it is sent with
    // codes, those types count; if it is sent empty, types without an end or with an end no
    // earlier than the period's first day count.
    const types = db.couponTypes.filter(
      (type) =>
        byType.has(type.id) && (!('coupontype_ids' in params) || isUsual(type)) && ask.matches(codeOf(db, type), type.name),
    );
    return pageOf(
      ask,
      types.map((type) => ({ ...useOf(ask, type, byType.get(type.id)!), area_name: '全部' })),
    );
  },
);

/** What the rows of the split figures stand for, by `select_type`: companies, stores or members. */
const levels: Record<string, (db: Database, memberId: string) => { id: string; name: string }> = {
  1: (db, id) => byId(db.companies, storeOf(db, id).companyId)!,
  2: (db, id) => storeOf(db, id),
  3: (db, id) => byId(db.members, id)!,
};
/**
 * The `levels` above may use this constant although it is declared later, because their functions
 * run only when a call comes in.
 */
const storeOf = (db: Database, memberId: string) => byId(db.stores, byId(db.members, memberId)!.storeId)!;

service(
  'MiraBrelService.coupon.QueryCouponUseAnalysisService',
  {
    form: 'invoke',
    keys: `${keys} coupontype_id vip_id select_type`,
    whose: { coupontype_id: 'anybody: all stores have the same coupons' },
  },
  (ask) => {
    const { db, text } = ask;
    // The code isn't stored in the type, so it is worked out for each type and compared. An
    // unknown code leaves `type` undefined; no coupon matches then, and `type!` below is never
    // reached.
    const type = db.couponTypes.find((one) => codeOf(db, one) === text('coupontype_id'));
    const rowOf = levels[text('select_type')]!;
    const coupons = couponsAsked(ask).filter(
      ({ typeId, memberId }) => typeId === type?.id && (!text('vip_id') || memberId === text('vip_id')),
    );
    // A group has at least one coupon, and all its members lead to the same id, so the first one
    // can supply the id and name of the row.
    const rows = [...groupBy(coupons, ({ memberId }) => rowOf(db, memberId).id).values()].map((own) => {
      const { id, name } = rowOf(db, own[0]!.memberId);
      return { id, name, ...useOf(ask, type!, own) };
    });
    // The search comes after the grouping because the name of a company, store or member is known
    // only then.
    return pageOf(
      ask,
      rows.filter(({ name, coupontype_id }) => ask.matches(coupontype_id, name)),
    );
  },
);
