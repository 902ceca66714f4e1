/*
 * Lists problems for the logged-in user in one of two views, which query_type selects at load:
 * those to mend, with a tab for each state, or the messages, which can be searched and narrowed to
 * one item. Both views share the row's fields and the way a problem is opened. The chosen item is
 * a variable that the query reads at each request, so a new choice needs no more than setting it
 * and reloading the list.
 */
import { $, Brel, definePage, html, type Markup, VekApi, VekApiUI } from 'core';
import { covered, dayOf, list, type List, rowsOf, text } from 'kit';
import { questionParams, stateOf } from '../../../shared/records';
import { storeName } from '../../../shared/stores';
import { type PatrolItem, patrolService, type PatrolQuestion } from '../../_questions';

const { USERID: user_id } = VekApi.getLoginUser();
/** "0" lists the problems that the user has to mend, "1" those that he was told about. */
const query_type = text(device.page.params, 'query_type');
const isMessages = query_type === '1';
/**
 * Stands first in the menu of items. Its id "-1" isn't sent: the query for messages replaces it by
 * an empty text.
 */
const every = { CH_ITEM_ID: '-1', NAME: '全部' };

let questions: List<PatrolQuestion>;
let item = every.CH_ITEM_ID;

const kinds: Record<string, Markup> = {
  0: html`<i class="tag">问题反馈</i>`,
  1: html`<i class="tag success">整改反馈</i>`,
};

/**
 * A message is tagged by its question_type, and a type other than 0 or 1 gets no tag. Problems to
 * mend show their state instead.
 */
const fields = (question: PatrolQuestion) => ({
  store: storeName(question),
  day: dayOf(text(question, 'create_date')),
  stateTag: isMessages ? kinds[text(question, 'question_type')] : stateOf(question),
});

/** The problems of stores that concern the user. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInputSlide: false });
    $('.input-con').toggleClass('dn', !isMessages);
    questions = isMessages ? page.listMessages() : page.listProblems();
  },

  listProblems: () =>
    list<PatrolQuestion>({
      service: `${patrolService}.PageQueryPatrolQuestionListByProcUserService`,
      tabs: { 待整改: '0', 已完成: '1' },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: state }) => ({ pageIndex, pageSize, user_id, state }),
      fields,
    }),

  listMessages: () =>
    list<PatrolQuestion>({
      service: `${patrolService}.PageQueryPatrolQuestionListBySendUserService`,
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, search }) => ({
        pageIndex,
        pageSize,
        user_id,
        search,
        ch_item_id: item === every.CH_ITEM_ID ? '' : item,
      }),
      fields,
    }),

  async chooseItem() {
    const { data } = await covered(Brel.checkDepot.getDepotQuestionItems());
    const items = rowsOf(data);
    if (!items.length) return void VekApiUI.showToast('获取问题项目列表失败');
    const choice = await VekApiUI.showMiddleMenu<PatrolItem>({
      textTitle: '请选择问题项目',
      textData: [every, ...items],
      valueName: 'ch_item_id',
      valueTextName: 'name',
      textDefault: item,
    });
    // A menu that was left without a choice changes neither the item nor the list.
    if (!choice?.value) return;
    item = text(choice.value, 'ch_item_id');
    $('.item').text(item === every.CH_ITEM_ID ? '项目' : text(choice.value, 'name'));
    questions.reload();
  },

  openQuestion(question: PatrolQuestion) {
    const [name, eventName] = ['inspect_question_info', 'onSaveQuestionCheck'];
    const asked = { url: 'base', name, inWindow: true, eventName, params: questionParams(question, query_type) };
    // The problem may have been mended meanwhile and then belongs under the other tab, so the list
    // is asked for again.
    void VekApiUI.ask(asked, () => questions.refresh());
  },
});
