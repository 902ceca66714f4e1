/*
 * Runs the editor for questions and answers, where the opener's `eventName` decides between the
 * two. For a question, focusing the main text opens a covering input, and each change there is
 * copied back and starts a search for similar questions. Submitting closes that input, reads the
 * words and files, and saves them together. An answer needs no board and skips the search.
 */
import { $, definePage, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { because, covered, draw, latest, oneAtATime, request, save, startWriting, text } from 'kit';
import { openQuestion } from '../../_entries';

const services = 'MiraBrelService.question';
const { eventName, common_ops, question_id } = device.page.params;
const isAnswer = eventName === 'onAddAnswer';
const content = $<HTMLTextAreaElement>('#content');
/** The input that covers `content` while the user types a question. */
const asking = $<HTMLTextAreaElement>('#writing');
const writing = startWriting();

let question_type = '';

const readMatches = latest(() => request(`${services}.QueryQuestionRemindService`, { query_search: asking.val() }));

/** The editor for a new question, or for an answer. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (isAnswer) return;
    $('.asking').removeClass('dn');
    content.attr('placeholder', '写下你的问题...').on('focus', page.openWriting);
    asking.on('input', page.findMatches);
    return page.loadBoards();
  },

  async loadBoards() {
    const { data, success } = await covered(request(`${services}.QueryQuestionTypeService`));
    // A board without an id can't be submitted, because an empty `question_type` means that none
    // was chosen. A failed request yields no boards either, and so leads to the same button for
    // trying again.
    const boards = rowsOf(success && data).filter(
      (board) => text(board, 'question_type_id') && text(board, 'question_type_name'),
    );
    const place = draw('.asking .vek-ops', 'board', boards);
    if (!boards.length)
      $('<button type="button" class="btn plain" tap="loadBoards">暂无分类标签，点击重新获取</button>').appendTo(place);
  },

  chooseBoard(board: ServerRecord, chip: HTMLElement) {
    question_type = text(board, 'question_type_id');
    $(chip).addClass('checked').siblings().removeClass('checked');
  },

  /** Opens the input for a question, which shows similar questions while the user types. */
  openWriting() {
    $('.writing').removeClass('dn');
    asking.val(content.val()!).trigger('focus');
  },

  closeWriting() {
    $('.writing').addClass('dn');
  },

  async findMatches() {
    // Copied before the request, so `content` holds the latest text even if the search fails.
    content.val(asking.val()!);
    const result = await readMatches();
    if (result) draw('.matches', 'match', rowsOf(result.success && result.data));
  },

  openMatch: (question: ServerRecord) => openQuestion(question),

  // While the input is open, going back only closes it. The next time, `writing.mayLeave` decides.
  onKeyBackCall(): boolean {
    const isWriting = $('.writing').is(':visible');
    page.closeWriting();
    return !isWriting && writing.mayLeave();
  },

  onRightBtnClick: oneAtATime(async () => {
    $(document.activeElement!).trigger('blur');
    page.closeWriting();
    const written = await writing.read({ missing: isAnswer ? '请输入回答内容' : '请输入提问内容', focuses: isAnswer });
    if (!written) return;
    if (!isAnswer && !question_type) return void VekApiUI.showToast('请选择问题分类');
    const data_type = isAnswer ? 1 : 0;
    // `order_index` is the position among the files, starting at 0.
    const attachList = written.files.map(({ path, isVideo }, order_index) => ({
      url: path,
      attach_type: isVideo ? '1' : '0',
      order_index,
      data_type,
    }));
    const about = isAnswer ? { question_id } : { question_type, department_id: VekApi.getLoginUser().DEPARTID || '0' };
    // The page's own fields follow those of `common_ops`, so they win where names are equal.
    await save({
      service: `${services}.${isAnswer ? 'CreateAnswerService' : 'CreateQuestionService'}`,
      params: { ...Vek.getJson(common_ops), content: written.words, attachList: JSON.stringify(attachList), ...about },
      failed: because('提交失败'),
      close: true,
    });
  }),
});
