/*
 * Shapes points changes and coupon validity into the fields that the services send. In
 * validityRow, validity 1 fills only the deadline, 2 only the begin and end dates, and 0 days
 * become an empty string.
 */
import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { CouponType } from './tables/coupons';
import type { PointsChange } from './tables/points';

/**
 * Changes without a sale have an empty billId, so bill_code falls back to ''.
 */
export const pointsChangeRow = (db: Database, change: PointsChange) => ({
  vip_id: change.memberId,
  vip_score: change.points,
  score_date: change.date,
  remark: change.reason,
  department_id: change.storeId,
  department_name: byId(db.stores, change.storeId)?.name ?? '',
  bill_id: change.billId,
  bill_code: byId(db.bills, change.billId)?.code ?? '',
});

/** The period in which coupons of a type are valid. */
export const validityRow = ({ validity, days, validFrom, validTo }: CouponType) => ({
  coupon_validate_type: String(validity),
  coupon_validity: days || '',
  coupon_deadline: validity === 1 ? `${validTo} 23:59:59` : '',
  coupon_valid_begdate: validity === 2 ? `${validFrom} 00:00:00` : '',
  coupon_valid_enddate: validity === 2 ? `${validTo} 23:59:59` : '',
});
