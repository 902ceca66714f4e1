import { $, definePage, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { because, draw, mayLeave, mediaField, oneAtATime, request, save, text } from 'kit';
import { justWritten } from '../../../../engagement/shared/talk';
import { openQuestion } from '../../_entries';

const services = 'MiraBrelService.question';
const { eventName, common_ops, question_id } = device.page.params;
const isAnswer = eventName === 'onAddAnswer';
const content = $<HTMLTextAreaElement>('#content');
const writing = $<HTMLTextAreaElement>('#writing');
const media = mediaField('#media', { takes: 'all', capture: { quality: 100 }, full: '图片和视频总数不能超过9' });

let question_type = '';

const newest = { pageindex: 1, pageSize: 15 };

const answerOf = (typed: string, files: unknown) => ({
  service: `${services}.PageQueryAnswerService`,
  params: { question_id, order_index: 0, order_type: '0', ...newest },
  found: justWritten(typed, ['answer_user_id', 'answer_content', 'create_date', 'attachEntities'], files),
});

const questionOf = (typed: string, files: unknown) => ({
  service: `${services}.PageQueryQuestionService`,
  params: { question_type: '-2', query_type: '1', query_search: '', ...newest },
  found: justWritten(typed, ['question_user_id', 'question_content', 'create_date', 'attachEntities'], files),
});
/** The search for an earlier text may be answered late. */
let latest = 0;

/** A new question, or an answer to one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (isAnswer) return;
    $('.asking').removeClass('dn');
    content.attr('placeholder', '写下你的问题...').on('focus', page.openWriting);
    writing.on('input', page.findMatches);
    return page.loadBoards();
  },

  async loadBoards() {
    VekApiUI.loader.show();
    const { data, success } = await request(`${services}.QueryQuestionTypeService`).finally(() => VekApiUI.loader.hide(0));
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

  /** Whoever asks sees meanwhile what others have asked. */
  openWriting() {
    $('.writing').removeClass('dn');
    writing.val(content.val()!).trigger('focus');
  },

  closeWriting() {
    $('.writing').addClass('dn');
  },

  async findMatches() {
    content.val(writing.val()!);
    const own = ++latest;
    const { success, data } = await request(`${services}.QueryQuestionRemindService`, { query_search: writing.val() });
    if (own === latest) draw('.matches', 'match', rowsOf(success && data));
  },

  openMatch: (question: ServerRecord) => openQuestion(question),

  onKeyBackCall(): boolean {
    const isWriting = $('.writing').is(':visible');
    page.closeWriting();
    return !isWriting && mayLeave(Boolean(content.val()) || media.count() > 0);
  },

  onRightBtnClick: oneAtATime(async () => {
    $(document.activeElement!).trigger('blur');
    page.closeWriting();
    const files = await media.upload('有图片/视频上传失败，是否继续提交？');
    if (!files) return;
    const typed = content.val()!;
    if (!typed) {
      void VekApiUI.showToast(isAnswer ? '请输入回答内容' : '请输入提问内容', 1000);
      if (isAnswer) VekApiUI.focusInput(content);
      return;
    }
    if (!isAnswer && !question_type) return void VekApiUI.showToast('请选择问题分类');
    const data_type = isAnswer ? 1 : 0;
    const attachList = files.map(({ path, isVideo }, order_index) => ({
      url: path,
      attach_type: isVideo ? '1' : '0',
      order_index,
      data_type,
    }));
    const about = isAnswer ? { question_id } : { question_type, department_id: VekApi.getLoginUser().DEPARTID || '0' };
    await save({
      service: `${services}.${isAnswer ? 'CreateAnswerService' : 'CreateQuestionService'}`,
      params: { ...Vek.getJson(common_ops), content: typed, attachList: JSON.stringify(attachList), ...about },
      failed: because('提交失败'),
      lookUp: (isAnswer ? answerOf : questionOf)(typed, attachList),
      close: true,
    });
  }),
});
