import { $, Brel, definePage, VekApiUI } from 'core';
import { dayOf, Header, list, type List, text } from 'kit';
import { openQuestion, stateOf } from '../../../shared/records';
import { patrolService, type PatrolQuestion, reportQuestion } from '../../_questions';

const { params } = device.page;
const [ch_item_id, department_id] = [text(params, 'ch_item_id'), text(params, 'department_id')];
let questions: List<PatrolQuestion>;

/** The problems that were found with one item of a store. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    if (Number(ch_item_id) > 0 && Number(department_id) > 0) Header.setButton({ rightBtnText: '问题反馈' });
    questions = list({
      service: `${patrolService}.QueryPatrolQuestionListByItemService`,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, ch_item_id, department_id }),
      fields: (question) => ({ stateTag: stateOf(question), day: dayOf(text(question, 'create_date')) }),
    });
    $('.item-name').text(`巡店项目：${text(params.info, 'NAME')}`);
    // The store's name comes later. Its place is kept free, so that the questions don't move under a finger.
    const store = await Brel.getDepotInfo(department_id);
    $('.store-name').text(text(store, 'DEPARTMENT_NAME'));
    $('.store').toggleClass('dn', !store);
  },

  openQuestion: (question: PatrolQuestion) => openQuestion(question, '-1', { department_id, info: question }),

  onRightBtnClick: () => reportQuestion({ ch_item_id, department_id }, questions.reload),
});
