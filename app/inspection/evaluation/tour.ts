/*
 * Describes how the tour opens the evaluation pages: title, user, parameters and the texts or
 * selectors to tap. Parameters that must match existing records are functions of the database, so
 * they follow its present content; the others are fixed.
 */
import { storeRow } from '../../../backoffice/stores/rows';
import { day } from '../../../backoffice/server/days';
import type { Openings, Records } from '../../../tools/tour';

const user = 'supervisor';
/** A store whose evaluation is under way, and one whose report was handed in today. */
const [open, committed] = ['103', '102'];
/**
 * `log_state` is 0 for the store under way and 1 for the one handed in.
 */
const item = (depot_id: string, log_state: number, detail_id = '901') => ({
  depot_id,
  detail_id,
  log_state,
  index: '1',
  name: '门头与橱窗',
});
/** The first store, on the day of its latest report. */
const store = (db: Records) => ({
  depot_id: '101',
  depot_info: storeRow(db, db.stores[0]),
  date: db.evaluationLogs.filter(({ storeId }) => storeId === '101').at(-1)!.startedAt,
});

export const openings: Openings = {
  'html/depot/inspection': [
    { title: '巡店管理', user, edition: 'wum' },
    { name: 'records', title: '巡店管理', user, edition: 'wum', taps: ['巡店记录', `[val="${day(-1)}"], .day.current`] },
  ],
  'html/depot/inspection_items': [
    { title: '巡店项目', user, params: { depot_id: open } },
    { name: 'committed', title: '巡店项目', user, params: { depot_id: committed } },
  ],
  'html/depot/inspection_item': [
    { title: '巡店内容', user, params: item(open, 0) },
    { name: 'committed', title: '巡店内容', user, params: item(committed, 1) },
  ],
  'html/depot/inspection_record': {
    title: '巡店报告详情',
    user,
    // Takes the first log of store 101, whereas `store` above takes the last. Without such a log,
    // reading `id` throws.
    params: ({ evaluationLogs }) => ({ id: evaluationLogs.find(({ storeId }) => storeId === '101')!.id }),
    taps: ['.items .row'],
  },
  'html/depot/inspection_record_depot': {
    title: '巡店报告',
    user: 'office',
    params: store,
    taps: ['店铺考勤'],
  },
  'html/depot/inspection_record_user': {
    title: '巡店报告',
    user: 'office',
    params: ({ users }) => {
      // The page is opened by `office`, but the inspector it shows is the supervisor, found by
      // code.
      const { id, name, photo } = users.find(({ code }) => code === user)!;
      // The figures 3 and 21 are fixed and aren't counted from the logs.
      return { user_id: id, _userInfo: { USER_ID: id, USER_NAME: name, USER_IMG: photo, COUNTDEPOT: 3, NUMDEPOT: 21 } };
    },
  },
};
