/*
 * Describes how to open the pages of a visit: with which title, user and parameters, and for the
 * form also a tap on a score. Parameters are functions of the records, so stores, items and
 * evaluations come from the same data.
 */
import { storeRow } from '../../../backoffice/stores/rows';
import type { Openings, Records } from '../../../tools/tour';

const user = 'supervisor';
const store = (db: Records, at = 0) => ({ depot_info: storeRow(db, db.stores[at]) });
/** An item that takes photos and videos, of the store that is being visited. */
const visit = (db: Records) => ({
  ...store(db, 2),
  group_info: db.visitGroups[0],
  group_detail: { ...db.visitItems[0], isPicture: 1, isVideo: 1 },
});

export const openings: Openings = {
  'html/depot/inspection(old)': { title: '巡店管理', user },
  'html/depot/inspection_history': { title: '巡店记录', user, params: store },
  'html/depot/inspection_template': { title: '选择模板', user, params: (db) => store(db, 2) },
  'html/depot/inspection_detail': { title: '选择明细', user, params: visit },
  'html/depot/inspection_commit': { title: '巡店评价', user, params: visit, taps: ['.scores > [val="8"]'] },
  'html/depot/inspection_history_detail': {
    title: '巡店详情',
    user,
    // Takes the first evaluation with videos, so that the page has some to show; if the records
    // held none, reading `id` would throw.
    params: (db) => ({ ...store(db), evaluate_id: db.visitEvaluations.find(({ videos }) => videos)!.id }),
  },
};
