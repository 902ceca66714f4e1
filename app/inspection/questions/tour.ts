/*
 * Gives, for each page of the store inspections, the title, user and parameters to open it with; a
 * page with several openings has an array, whose further entries carry a name. Parameters are
 * fixed values or a function of the records, which looks up a matching question, report or plan
 * and passes on its ids. So the ids in one opening belong together, and a store's details come
 * from `storeOf`.
 */
import type { Openings, Records } from '../../../tools/tour';

const supervisor = 'supervisor';
const manager = 'manager';

const storeOf = ({ stores }: Records, storeId: string) => {
  const { id, code, name } = stores.find((store) => store.id === storeId)!;
  return { department_id: id, DEPARTMENT_USER_ID: code, DEPARTMENT_NAME: name };
};

/** An item that is inspected without a plan, in a store that the supervisor has reported on. */
function itemParams(db: Records) {
  // The first question created by 3003 decides both item and store. If none matches, destructuring
  // undefined throws, so the records must hold one.
  const { itemId, storeId } = db.patrolQuestions.find(({ createdBy }) => createdBy === '3003')!;
  const { name } = db.patrolItems.find(({ id }) => id === itemId)!;
  const info = { CH_ITEM_ID: itemId, NAME: name };
  return { ch_item_id: itemId, department_id: storeId, info, depot_info: storeOf(db, storeId) };
}

/**
 * The first call fixes the state and `query_type`, the second searches the records:
 * `question('1')` finds the first question in state 1 handled by 3002 and passes its id with
 * `query_type` 0.
 */
const question =
  (state: string, query_type = '0') =>
  ({ patrolQuestions }: Records) => {
    const { id } = patrolQuestions.find((one) => one.state === state && one.handlerId === '3002')!;
    return { question_id: id, question_type: '0', query_type };
  };

export const openings: Openings = {
  'html/check_depot/colligation_check': {
    title: '自由巡店',
    user: supervisor,
    params: (db) => ({ department_id: '101', depot_info: storeOf(db, '101') }),
  },
  'html/check_depot/colligation_check_detail': [
    { title: '自由巡店', user: supervisor, params: itemParams },
    {
      name: 'plan',
      title: '计划巡店',
      user: supervisor,
      params(db) {
        // The report leads to both the plan and the store, so the title shown is that of the plan
        // the report was made for.
        const { planId, storeId } = db.inspectionReports.find(({ userId }) => userId === '3003')!;
        const { title } = db.inspectionPlans.find(({ id }) => id === planId)!;
        return { plan_id: planId, department_id: storeId, info: { TITLE: title }, depot_info: storeOf(db, storeId) };
      },
    },
  ],
  'html/check_depot/inspect': [
    { title: '巡店管理', user: supervisor },
    { name: 'records', title: '巡店管理', user: supervisor, taps: ['问题记录'] },
  ],
  'html/check_depot/inspect_items': {
    title: '请选择巡查项目',
    user: supervisor,
    params: (db) => ({ department_id: '101', info: storeOf(db, '101') }),
  },
  'html/check_depot/inspect_questions': { title: '价签', user: supervisor, params: itemParams },
  'html/check_depot/inspect_question_add': {
    title: '问题反馈',
    user: supervisor,
    params: (db) => ({ ...itemParams(db), rightBtnText: '反馈历史' }),
  },
  'html/check_depot/inspect_question_info': [
    { title: '问题详情', user: manager, params: question('0') },
    { name: 'mended', title: '问题详情', user: manager, params: question('1') },
  ],
  'html/check_depot/inspect_question_history': {
    title: '反馈历史',
    user: supervisor,
    params: { department_id: '101' },
  },
  'html/check_depot/inspect_list': [
    { title: '自由巡店整改', user: manager, params: { query_type: '0' } },
    { name: 'messages', title: '自由巡店消息', user: 'office', params: { query_type: '1' } },
  ],
};
