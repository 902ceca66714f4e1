/*
 * Takes the members handed over by the opener and makes one contact with them by call, SMS or
 * WeChat. onSend checks the input and picks the way; once the contact was made, finish saves the
 * log where one is due and answers the opener. The steps call each other through page, and
 * editions replace some of them.
 */
import { $, definePage, VekApi, VekApiUI, type ServerRecord } from 'core';
import { oneAtATime, save } from 'kit';
import { sendByWeChat, sendSmsByPhone } from '../../../shared/sending';
import { codes, service } from '../../_contacts';
import { message, templates } from '../../_templates';

const { params, window: ownWindow } = device.page;
const type = String(params.type);
/** The members' ids and their phone numbers, in the same order. */
const [ids, phones] = [params.vips, params.vip_ps].map((text) => String(text ?? '').split(',')) as [string[], string[]];

/**
 * Calls members or writes to them, with the help of prepared texts. The page that opened this one closes it after the contact.
 */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.bindInput('#text');
    page.showHistoryButton();
    templates.showTemplates();
    if (type === 'phone') {
      message().remove();
      $('[tap="onSend"]').text('打电话');
    }
    $('.receiver').text(ids.length > 1 ? `${ids.length} 位会员` : `${params.vip_name ?? ''} ${phones[0]}`);
  },

  showHistoryButton(): unknown {
    return VekApiUI.callFunction(ownWindow, '', 'setRightBtn', { rightBtnText: '维护纪录' });
  },

  /** The list of earlier contacts begins with this month. */
  onRightBtnClick: () =>
    VekApiUI.openWindow('base', 'choose_sms_history', {
      title: '我的维护纪录',
      content: 'html/vip/choose_sms_history',
      type,
      dateType: '3',
    }),

  onSend: oneAtATime(async (): Promise<void> => {
    if (!codes[type]) return void VekApiUI.showToast('请选择类型');
    const text = String(message().val() ?? '').trim();
    // For WeChat no phone number is needed.
    const missing = ids.length - (type === 'wx' ? phones : phones.filter(Boolean)).length;
    // Ids '1,2' with a single number give 2 - 1 = 1. Empty entries count as missing too, except
    // for WeChat.
    if (missing) return void VekApiUI.showToast(`选择的vip有${missing}无手机号,请重新选择`);
    // A call leaves before the text is checked, as its field was removed in ready. Its log is made
    // when the call ends, because the duration is part of it.
    if (type === 'phone') return void VekApiUI.openPhone(phones.join(), page.onCallEnd);
    if (!text) {
      message().trigger('focus');
      return void VekApiUI.showToast('请输入发送内容');
    }
    const log = page.createLog(text);
    return type === 'wx' ? page.doSendWx(log) : page.doSendSms(phones, log, ids);
  }),

  createLog(maintain_content: string, call_time: number | '' = ''): ServerRecord {
    const { DEPARTID: depot_id, USERID: clerk_id } = VekApi.getLoginUser();
    const vip_array = JSON.stringify(ids.map((vip_id, nth) => ({ vip_id, vip_mobile: phones[nth] })));
    return { depot_id, clerk_id, vip_array, type: codes[type], maintain_type: 0, call_time, remark: '', maintain_content };
  },

  onCallEnd(times: number) {
    // The duration arrives in milliseconds: 61400 becomes 61 seconds.
    const seconds = Math.round(times / 1000);
    void page.finish(page.createLog(`通话时长${seconds}秒`, seconds), { seconds, times });
  },

  // The last parameter is unused here, but an edition that replaces this method needs the ids.
  async doSendSms(numbers: string[], log: ServerRecord, _members: string[]): Promise<void> {
    const question = `将要使用当前手机给所选${numbers.length}位会员发送短信，是否确认发送？`;
    if (!(await VekApiUI.confirmPop({ msg: question, sureText: '发送' }))) return;
    if (await sendSmsByPhone(numbers, log.maintain_content)) await page.finish(log);
  },

  async doSendWx(log: ServerRecord): Promise<void> {
    if (await sendByWeChat(log.maintain_content)) await page.finish(log);
  },

  /** A contact for a care task is recorded in that task, by the page that opened this one. */
  isLogged: () => !params.task_id,

  async finish(log: ServerRecord, contact = log) {
    // The outcome of saving is not looked at: the contact did take place, so the opener is
    // answered even when the clerk gave up on the record.
    if (page.isLogged()) await page.save(log);
    VekApiUI.answer(contact);
  },

  async save(log: ServerRecord): Promise<void> {
    await save({
      service: `${service}.SaveVipMaintainLogService`,
      params: log,
      repeatable: true,
      // Without an answer the record may already exist, and a retry could store it twice, so the
      // question says so and leaves the choice to the clerk.
      retry: ({ unanswered }) => ({
        msg: unanswered ? '没有收到答复，维护纪录可能已经保存，是否重试？' : '维护纪录没有保存，是否重试？',
        sureText: '重试',
      }),
    });
  },
});
