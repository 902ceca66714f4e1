import { $, definePage, isValidMobile, VekApi, VekApiUI } from 'core';
import { form, oneAtATime, request } from 'kit';
import { asDepot } from './_store';

const sms = 'miraBillsSmsService.sms';
const sendButton = () => $('[tap="fnSendVldCode"]');

/** The phone number for which the entered code is right. */
let provenFor = '';
let countdown: number | undefined;

/** Whether a new member can be enrolled with this phone number. */
export const checkMobile = form.checkRow('vip_mobile', async (vip_mobile) => {
  if (!isValidMobile(vip_mobile)) return '手机号码格式不对';
  const result = await request('keloBrelService.service.vip.VipPhotoQueryService', { vip_mobile, ...asDepot() });
  return result.success ? '' : result.msg || '验证手机号码失败';
});

/** Whether the code is the one that was sent to the phone number. */
export const checkCode = form.checkRow('vip_yzm', async (mobile_chkcode) => {
  const mobile_number = form.value('vip_mobile');
  const result = await request(`${sms}.ValidateSmsChkCode`, { v1: { mobile_number, mobile_chkcode } });
  if (!result.success) return (result.unanswered && result.msg) || '验证码输入错误';
  if (form.value('vip_mobile') !== mobile_number) return '验证码输入错误';
  setProven(mobile_number);
  void VekApiUI.showToast('验证成功', 1000);
  return '';
});

function setProven(mobile: string): void {
  provenFor = mobile;
  form.field('vip_yzm').prop('readOnly', Boolean(mobile));
  sendButton().toggleClass('dn', Boolean(mobile));
}

function countDown(seconds: number): void {
  clearTimeout(countdown);
  sendButton()
    .prop('disabled', seconds > 0)
    .text(seconds > 0 ? `${seconds}秒后重发` : '发送验证码');
  if (seconds > 0) countdown = window.setTimeout(countDown, 1000, seconds - 1);
}

// A code proves only one phone number, so it goes when the number changes.
form.field('vip_mobile').on('input', () => {
  if (!provenFor || form.value('vip_mobile') === provenFor) return;
  setProven('');
  form.field('vip_yzm').val('').trigger('change');
  countDown(0);
});

definePage({
  fnSendVldCode: oneAtATime(async () => {
    if (form.isMissing({ viptype_id: '请选择VIP卡类型', vip_name: '请输入VIP姓名', vip_mobile: '请输入VIP手机号' })) return;
    const [vip_mobile, vip_name, viptype_id] = ['vip_mobile', 'vip_name', 'viptype_id'].map(form.value);
    if (!isValidMobile(vip_mobile!)) return void VekApiUI.showToast('手机号码不合法!');
    if (!(await checkMobile())) return;
    VekApiUI.loader.show();
    const created = await request(`${sms}.CreateChkCode`, { v1: { mobile_number: vip_mobile } });
    if (!created.success) return void VekApiUI.showToast(`验证码生成失败! ${created.msg}`);
    const { status, msg } = await VekApi.invokeOld('BCLN', {
      ...asDepot(),
      vip_mobile,
      vip_sex: form.value('vip_sex'),
      vip_name,
      viptype_id,
    });
    if (!(Number(status) > 0)) return void VekApiUI.showToast(`验证码发送失败! ${msg ?? ''}`);
    countDown(60);
    VekApiUI.focusInput(form.field('vip_yzm'));
  }),
});
