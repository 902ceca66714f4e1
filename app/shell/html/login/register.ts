/*
 * Lets an invited person apply for an account. The invitation arrives in params.codeInfo and is
 * shown as fixed text, while name, mobile and sex are typed or chosen. On register the input is
 * checked, the mobile number is confirmed by a code in a separate window, and only then is the
 * application saved.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { save } from 'kit';
import { onTypeOpClick, sendSmsCode, useServiceAccount } from './_account';

/** The invitation decides the type of user and the account; the new user fills in the rest. */
const { params, window: windowName } = device.page;

/**
 * Eleven digits, the second from 3 to 9: 13300001111 passes, 12000000000 doesn't.
 */
const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text);
const wrongMobile = '手机号码有误，请重填';

export const page = definePage({
  async ready() {
    VekApiUI.initLayout({ bindInput: false });
    VekApiUI.bindInput('.form-value');
    page.showForm();
    // Each time the window is shown, the form starts afresh, with name and mobile empty and the
    // first sex chosen.
    VekApiUI.onWindowShow(page.showForm);
    await useServiceAccount('注册', params.loginUser);
  },

  showForm() {
    const { USERTYPEVALUE, userCode } = params.codeInfo;
    $('#userType').text(USERTYPEVALUE ?? '');
    $('#userCode').text(userCode ?? '');
    $('#userName, #userMobile').val('');
    onTypeOpClick(null, $('#userSex > .vek-op')[0]);
  },

  showTips: () => void VekApiUI.alertPop({ showHead: false, msg: '申请注册时，用户类型跟输入或扫描的邀请码的用户类型保持一致' }),

  onTypeOpClick,

  checkPhone(mobile: string) {
    if (mobile && !isMobile(mobile)) void VekApiUI.showToast(wrongMobile);
  },

  async register() {
    const { CODEID, DEPARTMENTID, USERTYPE, userCode } = params.codeInfo;
    const userType = Number(USERTYPE);
    const application = {
      codeId: Number(CODEID),
      departmentId: DEPARTMENTID,
      userType,
      userProperty: userType === 2 ? 2 : 0,
      userSex: Number($('#userSex > .checked').attr('val')),
      userName: String($('#userName').val()).trim(),
      userMobile: String($('#userMobile').val()).trim(),
      userCode,
    };
    const { userName, userMobile } = application;
    // The first failing check gives the message, so emptiness is tested before the format of the
    // number.
    const missing =
      (userCode === '' && '账号未填写') ||
      (!userName && '姓名未填写') ||
      (!userMobile && '手机号未填写') ||
      (!isMobile(userMobile) && wrongMobile);
    if (missing) return VekApiUI.showToast(missing);
    if (!(await page.doValidatePhone(userMobile))) return;

    const service = 'mira-service-mobile/api/mobile/register/update/user';
    // After a failure the window stays open with the input still in it.
    if (!(await save({ service, params: application, failed: '注册失败' }))) return;
    await VekApiUI.alertPop({ showHead: false, msg: '注册申请成功，请耐心等待审核结果' });
    device.windows.closeAbove('login');
  },

  /** Asks for the code that was sent to this number. False if the user cancels. */
  async doValidatePhone(mobile: string): Promise<boolean> {
    const name = `${windowName}_sms`;
    // The time in the name keeps apart the events of two dialogues for the same window.
    const doSendCode = `${name}_doSendCode_${Date.now()}`;
    const stop = VekApiUI.addEventCallback(doSendCode, async () => {
      if (await sendSmsCode('BE1Z', mobile)) VekApiUI.sendEvent(`On${doSendCode}Done`);
    });
    const loginUser = VekApi._loginUser_;
    const isValid = await VekApiUI.ask({
      url: 'html/UI/sms_validation',
      name,
      params: { doSendCode, mobile, loginUser, depot_id: loginUser?.DEPARTID, send: '1' },
    });
    // The listener lives as long as the dialogue, so the user can ask for another code until then.
    stop();
    return !!isValid;
  },
});
