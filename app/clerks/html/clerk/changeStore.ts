import { $, checkLogin, definePage, doRelogWork, onLoginListener, VekApiUI } from 'core';
import { oneAtATime, save } from 'kit';
import { me } from '../../_person';

/** Moves a clerk to another store. She needs an invitation code from a colleague there. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    onLoginListener();
  },

  async scan() {
    const scanned = await device.scanner.scan();
    if (scanned.ok) $('.ipt').val(scanned.code).trigger('input');
    else if (!scanned.cancelled) void VekApiUI.showToast(scanned.error);
  },

  changeStore: oneAtATime(async () => {
    // The change ends the login. If the clerk has left the login window, she has to log in first.
    if (!checkLogin()) return;
    const invite_code = String($('.ipt').val()).trim();
    if (!invite_code) {
      void VekApiUI.showToast('请输入邀请码', 2000);
      return VekApiUI.focusInput($('.ipt').val(''));
    }
    const service = 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Input_ChangeClerkDepot';
    const params = { user_id: me().USERID, invite_code };
    if (!(await save({ service, params, failed: '导购换店失败' }))) return;
    await doRelogWork();
    await VekApiUI.showToast('导购换店成功,请重新登录', 2000);
    checkLogin();
  }),

  onUserlog: () => void setTimeout(() => device.windows.close(), 500),
});
