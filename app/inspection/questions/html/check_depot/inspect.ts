/*
 * Shows two tabs, the stores near the inspector and a calendar of the problems she reported, and
 * leads from a store to the items to inspect. A tap on a tab and the event of a new report both
 * end in `refresh`, which renews the active tab alone. The calendar hands the day to show back to
 * the page, which then lists that day's problems.
 */
import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, type List, number, text } from 'kit';
import { nearbyStores } from '../../../shared/nearbyStores';
import { createRecordCalendar } from '../../../shared/recordCalendar';
import { openQuestion, stateOf } from '../../../shared/records';
import { patrolService, type PatrolQuestion } from '../../_questions';

/** A store near the inspector. */
type PatrolStore = ServerRecord;

const { USERID: user_id } = VekApi.getLoginUser();
let stores: List<PatrolStore>;

/** The distance in metres; empty if the server gives none or takes another unit. */
function distanceTo(store: PatrolStore): string {
  // "350米" becomes "350" and passes as a number. "1.2公里" keeps its letters, so the result is
  // empty.
  const metres = text(store, 'depot_distance').replace('米', '');
  return Vek.isNumber(metres) ? String(number({ metres }, 'metres')) : '';
}

const calendar = createRecordCalendar({
  // The range is widened to whole days, so that the evening of `end` still falls within it.
  ask: ({ start, end }) => ({
    service: `${patrolService}.QueryPatrolRecordService`,
    params: { user_id, beg_date: `${start} 00:00:00`, end_date: `${end} 23:59:59` },
  }),
  // The arrow puts off the use of `page`, which is declared below and doesn't exist yet when the
  // calendar is created.
  showDay: (day) => page.listQuestions(day),
});

/** The earlier home page of free inspections: the stores near the inspector, and what she has reported. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    stores = nearbyStores({
      service: `${patrolService}.PageQueryPatrolDepotListService`,
      at: '.stores',
      fields: (store) => ({ distance: distanceTo(store) }),
    });
    $('.tabs').createVekTab({ borderBottom: true, tabs: [{ name: '自由巡店' }, { name: '问题记录' }], onTabClick: page.refresh });
    VekApiUI.addEventCallback('onCreateCheckReport', () => page.refresh());
  },

  refresh() {
    // The problems are the last tab, so a tab added after it would break this test.
    if ($('.vektab').last().hasClass('active')) void calendar.show();
    else stores.reload();
  },

  listQuestions(day: string) {
    list<PatrolQuestion>({
      service: `${patrolService}.QueryPatrolQuestionByDateService`,
      at: '.questions',
      row: 'question',
      query: { user_id, beg_date: `${day} 00:00:00`, end_date: `${day} 23:59:59` },
      fields: (question) => ({ stateTag: stateOf(question) }),
    });
  },

  openStore(info: PatrolStore) {
    const params = { title: '请选择巡查项目', department_id: text(info, 'department_id'), info, eventName: '' };
    VekApiUI.openWindow('base', 'inspect_items', { content: 'html/check_depot/inspect_items', ...params });
  },

  openQuestion: (question: PatrolQuestion) => openQuestion(question),
});
