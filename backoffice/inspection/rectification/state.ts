import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { InspectionReport } from '../tables/inspections';
import type { Rectification } from './tables/rectifications';

/** Whether the report leaves the store something to mend. */
export const hasTask = ({ state, rectifyBy }: InspectionReport): boolean => state === '1' && rectifyBy !== '';

/** How far the store has come with mending what a report found. A new record is with the store ("0"). */
export function rectificationOf(db: Database, reportId: string): Rectification {
  const known = byId(db.rectifications, reportId);
  if (known) return known;
  const begun = { id: reportId, state: '0', rejections: 0 };
  db.rectifications.push(begun);
  return begun;
}
