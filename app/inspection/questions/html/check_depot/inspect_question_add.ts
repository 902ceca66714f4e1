/*
 * Takes the report of a problem: a description, photos, who has to mend it and who gets a copy.
 * Sending is one chain: check the entries, confirm, upload, save, answer the page that asked, send
 * the SMS if it is wanted, and close the window. If a step fails up to and including the save, the
 * chain ends there and the window isn't closed.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { because, form, keepOpen, oneAtATime, save, text } from 'kit';
import { mediaBoxes } from '../../../shared/mediaBoxes';
import { peopleField } from '../../_people';
import { patrolService } from '../../_questions';

const { ch_item_id, department_id, info } = device.page.params;
const { USERID: user_id, USERNAME: create_name } = VekApi.getLoginUser();

const media = mediaBoxes('#media', { needsPhoto: true, act: '提交' });
const copied = peopleField('#copied', { title: '选择抄送人', key: 'send_user', isMulti: true, department_id });
const handler = peopleField('#handler', {
  title: '选择处理人',
  key: 'proc_user',
  department_id,
  // A handler with a mobile number is told by SMS, unless the inspector says no.
  picked([user]) {
    // Runs at each choice, so a yes or no that was set for an earlier handler is overwritten.
    const canBeTold = Boolean(text(user, 'USER_MOBILE'));
    form.fill('sms', canBeTold ? '1' : '0');
    $('.sms').toggleClass('dn', !canBeTold);
  },
});

/** Here an inspector reports a problem of a store, and says who has to mend it. */
export const page = definePage({
  ready: () => VekApiUI.initLayout(),

  chooseHandler: handler.choose,
  chooseCopied: copied.choose,

  clearRemark() {
    form.fill('remark', '');
    VekApiUI.focusInput(form.field('remark'));
  },

  /** Each step waits for the one before, and the window closes only after the last. */
  onAddRecord: oneAtATime(async () => {
    // The photos are checked only once there is a description, so the user gets one message at a
    // time.
    if (form.isMissing({ remark: '请输入问题描述' }) || media.isMissing()) return;
    if (!handler.ids()) return void VekApiUI.showToast('请选择处理人');
    if (!(await VekApiUI.confirmPop({ msg: '是否确定提交？', sureText: '提交' }))) return;
    // The upload must come before the save, because the report carries what it returns for the
    // photos and videos.
    const sent = await media.upload();
    if (!sent) return;
    const question = {
      user_id,
      ch_item_id,
      department_id,
      remark: form.value('remark'),
      proc_user_id: handler.ids(),
      send_user_id: copied.ids(),
      img_urls: sent.photos,
      video_urls: sent.videos,
    };
    const service = `${patrolService}.SavePatrolQuestionFeedbackService`;
    const lookUp = {
      service: 'mira-service-mobile/api/mobile/checkdepot/page/query/question',
      params: { pageIndex: 1, pageSize: 10, depotId: department_id, keyword: '' },
      proof: sent.photos,
    };
    const change = { service, params: question, done: '提交成功', failed: because('提交失败'), lookUp };
    // Whoever left before a refusal would lose the report.
    if (!(await keepOpen(() => save(change), { mustEnd: true }))) return;
    // The report is saved by now, so the answer goes out before the SMS and doesn't depend on it.
    VekApiUI.answer(true);
    if (form.value('sms') === '1') await page.sendProcSms();
    device.windows.close();
  }),

  async sendProcSms() {
    const phone = text(handler.users()[0], 'USER_MOBILE');
    const name = text(info, 'NAME');
    // The quotes belong to the name: "试衣间" gives 你有个"试衣间"问题, while a missing name gives 你有个问题.
    const sms = `巡店检查提醒：你有个${name && `"${name}"`}问题需要处理，请及时登录APP处理`;
    if (!phone) return;
    await save({
      service: 'MiraBrelService.service.sms.CreateOutgoingSmsService',
      params: { phone, sms, create_name, department_id },
      done: '发送短信提醒成功',
      failed: because('发送短信提醒失败'),
    });
  },

  onRightBtnClick() {
    const params = { title: '反馈历史', content: 'html/check_depot/inspect_question_history', ch_item_id, department_id, info };
    VekApiUI.openWindow('base', 'inspect_question_history', params);
  },
});
