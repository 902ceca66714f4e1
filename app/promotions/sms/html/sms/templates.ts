import { $, definePage, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { because, draw, keepOpen, list, oneOrMany, onDoubt, record, request, save, text } from 'kit';
import { countReceivers, mobileApi } from '../../_receivers';

/** The id of the message that is being written. */
let msg_id = text(device.page.params, 'msg_id');
/** The number of members who get the message; undefined until it is loaded. */
let receivers: number | undefined;
/** Also true after a success, so that the message can't be sent twice before the window closes. */
let isSending = false;

/**
 * The typed texts by the id of their template. A new template has the id "". Who goes back to choose more members comes to a new
 * page, so the page with the members hands the texts on.
 */
let texts: Record<string, string> = device.page.params.texts ?? {};

/** Puts `failure` before the error messages: the user sees from them which of the page's two requests has failed. */
const saying =
  (failure: string, ask: (params: ServerRecord) => Promise<RequestResult>) =>
  async (params: ServerRecord): Promise<RequestResult> => {
    const result = await ask(params);
    return result.success ? result : { ...result, msg: because(failure)(result.msg) };
  };

const blockOf = (inner: Element) => $(inner).closest('.sms-template');
const fieldOf = (block: JQuery) => block.find<HTMLTextAreaElement>('textarea');

/** The text of a template, with the user's changes. */
const withChanges = (template: ServerRecord) => ({
  temp_content: texts[text(template, 'temp_id')] ?? text(template, 'temp_content'),
});

/** Lets the clerk write an SMS to the chosen members, and send it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI.addEventCallback('reFreshVipNums', page.onVipsChanged, device.page.window, device.page.frame);
    $(document.body).on('input', '.sms-template textarea', ({ currentTarget }) => page.onWritten(currentTarget));
    draw('.new-temp', 'template', {}, withChanges);
    if (texts['']) page.toggleNew(true);
    page.setNums();
    page.getSmsTemplates();
  },

  onWritten(field: HTMLTextAreaElement) {
    texts[text(blockOf(field).data('record'), 'temp_id')] = field.value;
    $(field).autoHeight();
    // The text is kept already, so pulling the page down needs no warning about lost text.
    field.defaultValue = field.value;
  },

  // ---------------------------------------------------------------------------------------------------------- Members

  onVipsChanged(number?: string) {
    if (number) msg_id = String(number);
    page.setNums();
  },

  setNums() {
    receivers = undefined;
    record({
      at: '.send-num',
      row: 'receivers',
      service: saying('获取接收会员人数失败', () => countReceivers(msg_id)),
      loaded: ({ count }) => void (receivers = count),
    });
  },

  toSelectVip: () =>
    VekApiUI.openWindow('base', 'sms_group_send', {
      title: '短信群发',
      content: 'html/sms/group_send',
      rightBtnIcon: 'icon-f012',
      texts,
    }),

  onKeyBackCall(): boolean {
    VekApiUI.sendEvent('smsWritten', texts);
    return true;
  },

  // -------------------------------------------------------------------------------------------------------- Templates

  getSmsTemplates() {
    const templates = list({
      at: '.sms-templates',
      row: 'template',
      service: saying('获取短信模板列表失败', (user) => request(`${mobileApi}/Mobile_Output_MsgTemp`, user)),
      query: { user_id: VekApi.getLoginUser().USERID },
      fields: withChanges,
      empty: '还没有短信模板',
      loaded({ rows, list: place }) {
        fieldOf($(place)).autoHeight();
        if (!rows.length) page.toggleNew(true);
      },
    });
    // The typed texts are kept, and are drawn again with the list.
    onDoubt(templates.refresh);
  },

  toggleNew(isOpen = $('.new-temp').attr('state') !== '1') {
    $('.new-temp')
      .attr('state', isOpen ? '1' : '0')
      [isOpen ? 'slideDown' : 'slideUp'](200);
    if (isOpen) fieldOf($('.new-temp')).autoHeight().trigger('focus');
  },

  onRightBtnClick: () => page.toggleNew(),

  async onDeleteTemplate(template: ServerRecord, button: HTMLElement) {
    const block = blockOf(button);
    const temp_id = text(template, 'temp_id');
    const deleted = await save({
      service: `${mobileApi}/Mobile_Delete_MsgTemp`,
      params: { temp_id },
      failed: '删除失败',
    });
    if (!deleted) return;
    block.prop('inert', true);
    await VekApiUI.showToast('删除成功');
    block.remove();
  },

  // ---------------------------------------------------------------------------------------------------------- Sending

  async onSend(template: ServerRecord, button: HTMLElement) {
    const field = fieldOf(blockOf(button));
    const written = String(field.val()).trim();
    if (!written) {
      void VekApiUI.showToast('请输入短信内容');
      return VekApiUI.focusInput(field);
    }
    await page.send(template, written);
  },

  /** Saves the text as the user's template, and returns the template's id. A second try uses the id of the first. */
  async saveTemplate(template: ServerRecord, temp_content: string): Promise<string> {
    const { USERID: user_id, USERNAME: user_name } = VekApi.getLoginUser();
    const old = text(template, 'temp_id');
    const params = { temp_id: old, temp_content, user_id, user_name };
    const saved = await save({
      service: `${mobileApi}/Mobile_Update_MsgTemp`,
      params,
      failed: () => '',
      // The user is told of a failure below. The message itself isn't sent yet.
      unsure: () => {},
      repeatable: true,
    });
    const temp_id = text(oneOrMany(saved?.data)[0], 'temp_id');
    if (!temp_id) void VekApiUI.showToast('发送失败，请重试');
    if (temp_id && !old) {
      template.temp_id = temp_id;
      // The new template is in the list from now on.
      delete texts[''];
    }
    return temp_id;
  },

  /** Asks before sending if the number of members isn't known yet, or has changed through another phone. */
  async hasReceivers(): Promise<boolean | void> {
    const known = receivers;
    VekApiUI.loader.show();
    const { success, data } = await keepOpen(() => countReceivers(msg_id));
    const count = success ? data.count : known;
    if (count !== known) page.setNums();
    if (count === 0) return void VekApiUI.showToast('请先选择接收会员');
    if (count === known) return true;
    const words = known === undefined ? `接收会员共 ${count} 位` : `接收会员已从 ${known} 位变为 ${count} 位`;
    return VekApiUI.confirmPop(`${words}，确定发送吗？`);
  },

  async send(template: ServerRecord, written: string): Promise<void> {
    if (isSending) return;
    isSending = true;
    const temp_id = (await page.hasReceivers()) ? await page.saveTemplate(template, written) : '';
    const isSent = temp_id !== '' && (await page.sendMessage(temp_id));
    if (isSent) {
      await VekApiUI.showToast('发送短信成功');
      page.openRecords();
      setTimeout(() => device.windows.close(), 1000);
    } else isSending = false;
  },

  async sendMessage(temp_id: string): Promise<boolean> {
    const sent = await save({
      // `temp_id` isn't part of `params`: the question before a second sending has to come even if the text has changed.
      service: (message) => request(`${mobileApi}/Mobile_Input_SendMsg`, { ...message, temp_id }),
      params: { msg_id, user_name: VekApi.getLoginUser().USERNAME },
      failed: '发送短信失败',
      unsure: {
        question: { msg: '没有收到答复，短信可能已经发出。请先查看群发记录，以免重复发送。', sureText: '查看记录' },
        open: page.openRecords,
      },
    });
    if (sent) {
      texts = {};
      // The next message has no members yet, so the list of members loads anew.
      VekApiUI.sendEvent('smsSent');
    }
    return Boolean(sent);
  },

  openRecords: () => VekApiUI.openWindow('base', 'send_record', { title: '短信群发记录', content: 'html/sms/send_record' }),
});
