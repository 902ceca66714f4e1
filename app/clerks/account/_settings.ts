// What the pages of settings have in common.
import { $, checkLogin, doRelogWork, VekApi, VekApiUI } from 'core';

/** The pages of the options. The window's title is the option's label, unless a title stands here. */
const windows: Record<string, [name: string, content: string, title?: string]> = {
  changeStore: ['changeStoreWin', 'html/clerk/changeStore'],
  uploadAddress: ['uploadAddressWin', 'html/depot/uploadAddress'],
  uploadBscAddress: ['uploadBscAddressWin', 'html/depot/uploadBscAddress'],
  resetDepotUserPass: ['resetDepotUserPass', 'html/user/depot_user_list', '店铺用户'],
  user_msg_menu: ['msg_menu_setting', 'html/user/msg_menu_setting'],
  app_download_qr: ['app_download_qr', 'html/settings/app_download_qr'],
  updatePwd: ['edit_pass', 'html/user/edit_pass'],
  editpass: ['edit_pass', 'html/user/edit_pass'],
  changemobile: ['change_mobile', 'html/user/change_mobile'],
  user_grade: ['my_grades', 'html/clerk/my_grades', '我的金币'],
  medal: ['msg_medal_setting', 'html/user/msg_medal_setting'],
  invitationCode: ['invitation_code', 'html/user/invitation_code'],
};

export const optionOf = (row: HTMLElement): string => row.getAttribute('option')!;

/** Opens the page for a row, by its attribute `option`. */
export function openOption(row: HTMLElement, params?: object): void {
  const [name, content, title = $(row).find('.row-title').text().trim()] = windows[optionOf(row)];
  VekApiUI.openWindow('base', name, { title, content, ...params });
}

export const offerOption = (option: string, isOffered: boolean): void =>
  void $(`[option="${option}"]`).toggleClass('dn', !isOffered);

export const showVersion = (): void => void $('.cur-version').text(`当前版本：${VekApi.appConfig().version || '内部开发'}`);

export const doRelog = (): void => void checkLogin(true);

/** Logs out and closes the app after the toast. */
export function logOut(toastTime: number): Promise<void> {
  async function leave(): Promise<void> {
    // Blocks further taps: nobody is logged in any more.
    document.body.inert = true;
    await doRelogWork();
    await VekApiUI.showToast('注销成功', toastTime);
    device.app.close();
  }
  return VekApiUI.exit({ title: '退出提示', msg: '确定注销登录并退出程序?', showHead: true }, () => {
    void leave();
    return false;
  });
}
