import { $, Brel, definePage, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { flag, number, oneAtATime, oneOrMany, record, request, text, worded } from 'kit';
import { drawFiles } from '../../../shared/files';
import { confidentialPictures } from '../../../shared/confidentialPictures';
import { bodyOf } from '../../_content';

const { info_id = '', state, learn_type = '', group_id = '', group_name, path_id = '', is_set_top } = device.page.params;
let { record_id = '', max_rate } = device.page.params;
const learning = 'MiraBrelService.background.learning';
const user_id = VekApi.getLoginUser().USERID;
const about = { ref_id: info_id, type: 6 };
const minuteMilliseconds = 60_000;
let answer_time: unknown;
let begun: Promise<boolean> | undefined;

/** A learning material, with buttons for its quiz and for feedback. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.noteMinute();
    // The user may have come from the review of this material. The back key must not lead there again.
    device.windows.close('task_answer_select');
    const material = record({
      service: page.loadMaterial,
      fields: (info) => ({
        isPinned: number({ is_set_top }, 'is_set_top') === 1,
        groupName: group_name,
        body: bodyOf(text(info, 'CONTENT')),
      }),
      loaded: page.showMaterial,
    });
    VekApiUI.addEventCallback('task_fail', () => device.windows.close());
    VekApiUI.addEventCallback('onRefreshTaskInfoDetails', () => void material.reload());
  },

  /** Sends a study time of one minute every minute, also while the quiz is open above this page. */
  async noteMinute(): Promise<void> {
    void page.begin();
    await request(`${learning}.InsertLearningStoreRecordService`, { user_id, info_id, ref_id: group_id, type: learn_type });
    setTimeout(page.noteMinute, minuteMilliseconds);
  },

  /** Tells the server that the user has begun the material. After a failure each minute and each reload try again. */
  async begin(): Promise<boolean> {
    begun ??= page.updateState();
    const isKnown = await begun;
    if (!isKnown) begun = undefined;
    return isKnown;
  },

  /** Creates an answer record, or takes the one in progress. */
  async updateState(): Promise<boolean> {
    const service = 'MiraBrelService.clerk.material.UpdateClerkMaterialQuestionStateService';
    const current = String(state) === '2' ? record_id : '';
    const { success, data } = await request(service, { record_id: current, learn_type, info_id, group_id, path_id });
    if (success) record_id = data ?? '';
    return success;
  },

  /** Notes the user as a reader first, so that the number of readers includes her. */
  async loadMaterial(): Promise<RequestResult> {
    await Brel.common.addLog({ ...about, log_type: '0', type: '6' });
    const summary = await Brel.common.getSummary(about);
    if (!summary) return { success: false, msg: '获取任务详情失败', data: undefined };
    const result = await request(worded(`${learning}.QueryLearningStoreService`, '获取任务详情失败'), { info_id, user_id });
    const [counts] = oneOrMany(summary.data);
    const readers = summary.success ? number(counts, 'read_num') : '-';
    return { ...result, data: result.success ? { ...Vek.getJson(result.data), readers } : result.data };
  },

  showMaterial(info: ServerRecord) {
    // If the material no longer exists, the user has already been told, so no second message follows.
    void page.begin().then((isKnown) => void (isKnown || VekApiUI.showToast('更新题目状态失败')));
    answer_time = text(info, 'ANSWER_TIME');
    $('.foot-bar').removeClass('dn');
    $('.anwser-btn').toggleClass('dn', number(info, 'questionCount') <= 0);
    drawFiles('.files', Vek.getVal(info, 'attachment', '1'));
    $('.rich video').attr('controlslist', 'nodownload');
    if (!flag(info, 'IS_SECRET')) return;
    Brel.getWaterMark('.record');
    definePage({ getCustomPhotoBrowserSettings: confidentialPictures });
  },

  /** Opens the quiz. It answers a new best result, which the next attempt has to beat. */
  openQuiz: oneAtATime(async () => {
    const best = await VekApiUI.ask<number>({
      url: 'base',
      name: `task_answer_question${Date.now()}`,
      inWindow: true,
      params: {
        title: '开始答题',
        content: 'html/study/task_answer_question',
        record_id,
        info_id,
        learn_type,
        group_id,
        path_id,
        max_rate,
        answer_time,
      },
    });
    max_rate = best ?? max_rate;
  }),

  openFeedback: () =>
    VekApiUI.openWindow('base', 'study_feedback', {
      title: '反馈',
      content: 'html/study/feedback',
      rightBtnText: '发表',
      info_id,
    }),

  onKeyBackCall: () => VekApiUI.sendEvent('onRefreshActiveTaskList'),
});
