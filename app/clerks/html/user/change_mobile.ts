import { $, definePage, isValidMobile, VekApi, VekApiUI } from 'core';
import { createCodeBox } from 'kit';
import { me, showPerson } from '../../_person';

async function getSmsValideCode(): Promise<boolean> {
  const box = $('#phone-num');
  const mobile = String(box.val()).trim();
  if (!isValidMobile(mobile)) {
    void VekApiUI.showToast('请先输入正确的手机号码', 1500);
    VekApiUI.focusInput(box);
    return false;
  }
  box.val(mobile);
  VekApiUI.loader.show();
  return VekApi.smscode.get(mobile);
}

/** Checks a new mobile number by an SMS code. The number isn't saved, because the server has no service for that. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showPerson(me());
    createCodeBox($('.code-row'), { send: getSmsValideCode, pause: 60 });
  },

  saveInfo: () => VekApiUI.showToast('暂不支持在此更换手机号，号码未更改，请联系管理员'),
});
