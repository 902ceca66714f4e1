import { $, Dates, definePage, VekApi, VekApiUI } from 'core';

const { phone, sms_content } = device.page.params;

/** Lets the user check a text message and its receivers, and sends it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ bindInput: false });
    // The blanks let the lines break between the numbers, and not in them.
    $('#phone').val(String(phone ?? '').replaceAll(',', ', '));
    $('#text').val(sms_content ?? '');
    VekApiUI.bindInput('.form-value');
    page.fit();
  },

  /** Makes both fields high enough to show their whole texts. */
  fit() {
    $('.form-value').autoHeight();
  },

  /** The numbers and the text of the message; undefined while something is missing. */
  getMessage(): { numbers: string[]; text: string } | undefined {
    const numbers = String($('#phone').val())
      .split(',')
      .map((number) => number.trim())
      .filter(Boolean);
    const text = String($('#text').val());
    if (numbers.length && text.trim()) return { numbers, text };
    void VekApiUI.showToast(numbers.length ? '请输入短信内容' : '请先输入联系人号码,多个号码间用","隔开');
    $(numbers.length ? '#text' : '#phone').trigger('focus');
    return undefined;
  },

  async sendByPhone() {
    const message = page.getMessage();
    if (!message) return;
    const sent = await device.phone.sms(message);
    if (sent.ok) void VekApiUI.showToast('发送短信成功');
    else if (sent.error && !sent.cancelled) void VekApiUI.showToast('发送短信失败');
  },

  /** Sends the message from the company's own number. Only editions that have one show the button. */
  async sendByPlatform() {
    const message = page.getMessage();
    if (!message) return;
    const { DEPARTID, USERNAME } = VekApi.getLoginUser();
    VekApiUI.loader.show();
    const { status, msg } = await VekApi.invokeOld('B8XP', {
      DEPARTMENT_ID: DEPARTID,
      CREATE_NAME: USERNAME,
      FAST_STATE: 0,
      TIMING: 0,
      SEND_DATE: Dates.format(new Date(), 'yyyy-MM-dd HH:mm:ss'),
      PHONE: message.numbers.join(),
      SMS: message.text,
    });
    void VekApiUI.showToast(String(status) === '1' ? '已发送' : msg || '短信加入平台待发列表失败');
  },
});
