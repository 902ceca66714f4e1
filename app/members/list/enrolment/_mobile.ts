import { $, definePage, isValidMobile, VekApi, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { checkRow, field, isMissing, sexOf, valueOf } from './_form';
import { asDepot, isYes } from './_store';

const sms = 'miraBillsSmsService.sms';
const sendButton = () => $('[tap="fnSendVldCode"]');

/** The number that the code in its row belongs to. */
let provenFor = '';
let countdown: number | undefined;

/** Whether a new member can have the number. */
export const checkMobile = checkRow('vip_mobile', async (vip_mobile) => {
  if (!isValidMobile(vip_mobile)) return '手机号码格式不对';
  const result = await VekApi.invoke('keloBrelService.service.vip.VipPhotoQueryService', { vip_mobile, ...asDepot() });
  return isYes(result) ? '' : result.error || result.msg || '验证手机号码失败';
});

/** Whether the code is the one that the number has got. */
export const checkCode = checkRow('vip_yzm', async (mobile_chkcode) => {
  const mobile_number = valueOf('vip_mobile');
  const result = await VekApi.invokeV3Java(`${sms}.ValidateSmsChkCode`, { v1: { mobile_number, mobile_chkcode } });
  if (!isYes(result)) return (result.unanswered && result.msg) || '验证码输入错误';
  if (valueOf('vip_mobile') !== mobile_number) return '验证码输入错误';
  setProven(mobile_number);
  void VekApiUI.showToast('验证成功', 1000);
  return '';
});

function setProven(mobile: string): void {
  provenFor = mobile;
  field('vip_yzm').prop('readOnly', Boolean(mobile));
  sendButton().toggleClass('dn', Boolean(mobile));
}

function countDown(seconds: number): void {
  clearTimeout(countdown);
  sendButton()
    .prop('disabled', seconds > 0)
    .text(seconds > 0 ? `${seconds}秒后重发` : '发送验证码');
  if (seconds > 0) countdown = window.setTimeout(countDown, 1000, seconds - 1);
}

// A code proves one number only.
field('vip_mobile').on('input', () => {
  if (!provenFor || valueOf('vip_mobile') === provenFor) return;
  setProven('');
  field('vip_yzm').val('').trigger('change');
  countDown(0);
});

definePage({
  fnSendVldCode: oneAtATime(async () => {
    if (isMissing({ viptype_id: '请选择VIP卡类型', vip_name: '请输入VIP姓名', vip_mobile: '请输入VIP手机号' })) return;
    const [vip_mobile, vip_name, viptype_id] = ['vip_mobile', 'vip_name', 'viptype_id'].map(valueOf);
    if (!isValidMobile(vip_mobile!)) return void VekApiUI.showToast('手机号码不合法!');
    if (!(await checkMobile())) return;
    VekApiUI.loader.show();
    const created = await VekApi.invokeV3Java(`${sms}.CreateChkCode`, { v1: { mobile_number: vip_mobile } });
    if (!isYes(created)) return void VekApiUI.showToast(`验证码生成失败! ${created.msg}`);
    const { status, msg } = await VekApi.invokeOld('BCLN', { ...asDepot(), vip_mobile, vip_sex: sexOf(), vip_name, viptype_id });
    if (!(Number(status) > 0)) return void VekApiUI.showToast(`验证码发送失败! ${msg ?? ''}`);
    countDown(60);
    VekApiUI.focusInput(field('vip_yzm'));
  }),
});
