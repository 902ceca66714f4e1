import { $, checkUpdate, definePage, mayManage, onLoginListener, VekApi, VekApiUI } from 'core';
import { recordOf, request, text } from 'kit';
import { me } from '../_person';
import { doRelog, logOut, offerOption, openOption, optionOf, showVersion } from '../account/_settings';

let office_id = '';

/** The settings, which are opened from the main window's side menu. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    onLoginListener();
    showVersion();
    await Promise.all([page._doCheckUpdate(false), page.offerManagerOptions(), page.offerOffice()]);
  },

  async offerManagerOptions() {
    const { channel } = VekApi.appConfig();
    const isOffered = channel !== 'tkw' && Boolean(await mayManage());
    offerOption('resetDepotUserPass', isOffered);
    offerOption('uploadAddress', isOffered && channel !== 'ruvo');
  },

  /** Offers to set an office's address. The server refuses the request for users without an office. */
  async offerOffice() {
    const { success, data } = await request('keloBrelService.service.office.QueryOfficeInfoService', { user_id: me().USERID });
    office_id = text(recordOf(data), 'office_id');
    offerOption('uploadBscAddress', success);
  },

  _doCheckUpdate: (withToast: boolean) =>
    checkUpdate((offered, installed = '', isAnswered) => {
      if (!isAnswered) return void (withToast && VekApiUI.showToast('检查更新失败，请稍后重试'));
      const version = text(offered, 'version') || installed;
      const isNew = version !== installed;
      $('.new-version').text(isNew ? `有新版本（${version}）` : `已最新${version && `（${version}）`}`);
      if (withToast && !isNew) void VekApiUI.showToast('当前已是最新版本');
    }, false),

  checkupdate() {
    void page._doCheckUpdate(true);
  },

  onSettingItem: (_: unknown, row: HTMLElement) => openOption(row, optionOf(row) === 'uploadBscAddress' ? { office_id } : {}),
  doRelog,
  exit: () => logOut(2000),

  onUserlog() {
    void page.offerManagerOptions();
    setTimeout(() => device.windows.close(), 1000);
  },
});
