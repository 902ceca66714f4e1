/*
 * Shows the board of questions with its tabs, kinds of question, search and header counts, and
 * lets users ask, answer, delete and moderate. `start` loads the moderated boards and the tabs,
 * and `drawList` then builds the tabs and the list. The choices live in `board` and `query_type`,
 * which the list's query reads, so a handler sets the variable first and then reloads. `questions`
 * stays undefined until the list is built, and what can run earlier has to allow for that.
 */
import { $, definePage, getTemplateHtml, html, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { failureBlock, flag, Header, list, type List, number, onPull, request, save, text, worded } from 'kit';
import { openProfile } from '../../../../engagement/shared/profile';
import { headerCount } from '../../_counts';
import { answerQuestion, ask, describe, onAnswerChanged, openQuestion, tellRefusal } from '../../_entries';
import { moderatedBoards } from '../../_moderation';

const services = 'MiraBrelService.question';
const { USERID: user_id } = VekApi.getLoginUser();
/**
 * The id of the tab 全部, sent as `question_type` when no single board is chosen.
 */
const everyBoard = '-2';
const queryTypes = { '0': '全部提问', '1': '我的提问', '2': '我回答的' };
/**
 * The button `waitAnswer` must stay first, because `start` cuts off the first entry for users who
 * moderate no board.
 */
const headerButtons = [
  { val: 'waitAnswer', icon: 'icon-ff12' },
  { val: 'message', icon: 'icon-eb50' },
  { val: 'insert', icon: 'icon-f311' },
];
const counts = [
  headerCount('waitAnswer', `${services}.QueryModeratorToAnswerNumsService`),
  headerCount('message', `${services}.QueryQaUnReadNumsService`),
];

let questions: List<ServerRecord> | undefined;
let moderated: string[] = [];
let board = everyBoard;
let query_type: keyof typeof queryTypes = '0';

const box = () => $<HTMLInputElement>('.ipt');

/** Deletes a question. The server's message is the number of deleted questions, or the reason why there are none. */
async function removing(params: ServerRecord) {
  // A message '1' counts as success. A sentence becomes NaN, which is not greater than 0, so the
  // call counts as failed even if the server reports success, and the sentence is kept as the
  // reason.
  const result = await VekApi.microservice('mira-service-mobile/api/mobile/question/state', params);
  return { ...result, success: result.success && Number(result.msg) > 0, msg: String(result.msg ?? '') };
}

/**
 * The line below the previews gives the total and not the number shown: with `answer_num` 5 there
 * are three previews and 查看全部5个回答.
 */
function previewsOf(question: ServerRecord) {
  const answers = rowsOf(Vek.getVal(question, 'answerList', '1')).slice(0, 3);
  const count = number(question, 'answer_num', 0);
  return html`${answers.map((answer) => html`${getTemplateHtml(VekApiUI.getTemplateByID('preview'), answer)}`)}${count > 1 && html`<div class="more">查看全部${count}个回答</div>`}`;
}

/** The questions of the staff, sorted by boards. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('onAddQuestion', page.refresh);
    VekApiUI.addEventCallback('onAddAnswer', page.refresh);
    // Refreshes the list alone. `page.refresh` would also empty the search field, although the
    // user has chosen nothing new.
    onAnswerChanged(() => questions?.refresh());
    onPull(page.refresh);
    // The user may have read or answered something in another window, so the numbers in the header are loaded again.
    device.events.on('viewappear', () => questions && page.count());
    return page.start();
  },

  // Also runs when the user taps the retry button in the failure block, so it first clears what
  // the last attempt left in the list.
  async start() {
    const fail = (result: { msg: string }) =>
      void $('.list')
        .removeClass('loading')
        .html(failureBlock('nodata failed', result, page.start)[0]!);
    $('.list').empty().addClass('loading');
    // Both requests run at once, which saves time on a slow line.
    const asked = request(worded(`${services}.QueryQuestionTypeService`, '加载筛选列表失败'));
    // `moderated` must be filled before `drawList`, because the rows read it for `isModerated`.
    // The tabs are awaited last, though they were asked for first.
    const moderation = await moderatedBoards();
    if (!moderation.success) return fail(moderation);
    moderated = moderation.boards;
    Header.setButton({ rightBtnIcon: headerButtons.slice(moderated.length ? 0 : 1) });
    const boards = await asked;
    if (!boards.success) return fail(boards);
    page.drawList(rowsOf(boards.data));
  },

  drawList(boards: ServerRecord[]) {
    const names = boards.map((one) => ({ name: text(one, 'QUESTION_TYPE_NAME'), id: text(one, 'QUESTION_TYPE_ID') }));
    $('.query-type').removeClass('dn');
    $('.boards').createVekTab({
      borderBottom: true,
      tabs: [{ name: '全部', id: everyBoard }, ...names],
      // The new board is stored before the refresh; otherwise the reload would ask for the
      // previous tab's questions.
      onTabClick(_tab, _pane, { id }) {
        board = id;
        page.refresh();
      },
    });
    questions = list({
      service: `${services}.PageQueryQuestionService`,
      pageSize: 15,
      query: ({ page: pageindex, size: pageSize, search: query_search }) => ({
        question_type: board,
        query_type,
        query_search,
        pageindex,
        pageSize,
      }),
      // `isModerated` goes by the question's own board and not by the open tab, so under 全部 a
      // moderator can manage some cards and not others.
      fields: (question) => ({
        ...describe(question),
        isPinned: flag(question, 'is_set_top'),
        isMine: text(question, 'question_user_id') === String(user_id),
        isModerated: moderated.includes(text(question, 'question_type')),
        hasAnswers: number(question, 'answer_num') > 0,
        previews: previewsOf(question),
      }),
      loaded: page.showFolded,
    });
    page.count();
  },

  count() {
    for (const count of counts) void count();
  },

  /** Shows the button "全文" below texts that are cut off. All texts are measured before the first button changes the layout. */
  showFolded() {
    // One pixel of difference is tolerated, as `scrollHeight` and `clientHeight` are rounded: 61
    // against 60 is not cut off, 62 is. The button must directly follow its text, since `next()`
    // finds it.
    const isFolded = (_: number, words: HTMLElement) => words.scrollHeight > words.clientHeight + 1;
    $('.question-text:not(.open)').filter(isFolded).next().removeClass('dn');
  },

  // The class `open` also keeps `showFolded` from offering the button for this text again.
  unfold(_question: ServerRecord, button: HTMLElement) {
    $(button).addClass('dn').prev().addClass('open');
  },

  refresh() {
    // The strip chooses its first tab before the list exists.
    if (!questions) return;
    // A value set by code fires no input event, so the event is triggered by hand for whatever
    // listens to the field.
    box().val('').trigger('input');
    questions.reload();
    page.count();
  },

  // The trimmed text is written back, so the field shows ' 大衣 ' as '大衣'.
  doSearch() {
    box().val(String(box().val()).trim());
    questions?.reload();
  },

  // The menu opens below the label. Its bottom edge is measured inside this page, so `hHeight` is
  // added; a missing or non-numeric value counts as 0. The label's class is removed before the
  // choice is examined, so that leaving the menu resets it too.
  async chooseQueryType(_record: unknown, label: HTMLElement) {
    const items = Object.entries(queryTypes).map(([value, name]) => ({ value, name }));
    const marginTop = label.getBoundingClientRect().bottom + (Number(device.page.params.hHeight) || 0);
    const menu = { items, textValue: 'value', value: query_type, position: 'topLeft', marginTop, marginLeft: 8 };
    $(label).addClass('dw');
    const choice = await VekApiUI.showChooseMenuPop<any>(menu, undefined, 0);
    $(label).removeClass('dw');
    if (!choice) return;
    query_type = choice.value.value;
    $(label).text(queryTypes[query_type]);
    page.refresh();
  },

  onRightBtnClick({ val }: { val: string }) {
    const open = (name: string, title: string, eventName: string) =>
      VekApiUI.openWindow('base', name, { title, content: `html/question_answer/${name}`, eventName });
    if (val === 'insert') ask();
    if (val === 'waitAnswer') open('wait_answer_list', '待回答的问题', 'onWaitAnswer');
    if (val !== 'message') return;
    open('massage_list', '我的消息', 'onMassageList');
    // Nothing waits for this request, so a failure doesn't keep the messages from opening.
    void request(`${services}.AddAnswerReadLogService`, { user_id });
  },

  openQuestion: (question: ServerRecord) => openQuestion(question, text(question, 'question_user_id')),
  openAsker: (question: ServerRecord) => openProfile(text(question, 'question_user_id')),
  answer: (question: ServerRecord) => answerQuestion(text(question, 'question_id')),

  // `removing` stands in for a service name here, so that `save` gets a result whose success
  // already depends on the number of deleted questions.
  async removeQuestion(question: ServerRecord) {
    const params = { questionId: text(question, 'question_id'), state: '-1' };
    if (await save({ service: removing, params, failed: '删除失败', repeatable: true })) questions!.refresh();
  },

  /** Offers what a moderator can do with a question on her boards. */
  async manage(question: ServerRecord) {
    const isPinned = flag(question, 'is_set_top');
    const buttons = ['转移板块', isPinned ? '取消置顶' : '置顶'];
    // The sheet counts its buttons from 1: 1 moves the question, 2 changes the pin, and any other
    // result does nothing.
    const chosen = await device.dialogs.actionSheet({ buttons, cancel: '取消' });
    if (chosen === 1) await page.move(question);
    if (chosen === 2) await page.pin(question, isPinned ? '0' : '1');
  },

  // Leaving the chooser gives no answer, and then nothing is sent. After a move the whole page is
  // refreshed, which also empties the search and loads the counts again.
  async move(question: ServerRecord) {
    const eventName = 'questionPopOver';
    const popOver = { url: 'html/popover/question_answer_popover', name: 'question_answer_popover', params: { eventName } };
    const answer = await VekApiUI.ask<{ question_type_id: string }>(popOver);
    if (!answer) return;
    const moved = await save({
      service: `${services}.UpdateQuestionQaTypeService`,
      params: { question_type: answer.question_type_id, question_id: text(question, 'question_id') },
      done: '板块转移成功',
      failed: '板块转移失败',
      repeatable: true,
    });
    if (moved) page.refresh();
  },

  // '1' pins the question and '0' releases it; `manage` passes the opposite of the present state.
  async pin(question: ServerRecord, is_set_top: string) {
    const params = { id: text(question, 'question_id'), is_set_top };
    const service = `${services}.UpdateQaQuestionSetTopService`;
    if (await save({ service, params, failed: tellRefusal, repeatable: true })) questions!.refresh();
  },
});
