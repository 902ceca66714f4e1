import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { PointsChange } from './tables/points';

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
