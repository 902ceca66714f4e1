import { Brel, definePage, getPhoto, Vek, VekApi, VekApiUI, VekUploader } from 'core';
import { isInFront, text } from 'kit';
import { user } from '../_user';
import { remember, viewer } from '../_viewer';

/** The functions of the clerk's own card. */
definePage({
  async changePhoto() {
    const asker = viewer();
    const photo = await getPhoto({ quality: 100, width: 320, height: 320 });
    if (!photo) return;
    const [stored] = await VekUploader.uploadUser(
      photo.path,
      (isStored, reason) => void (isStored || VekApiUI.showToast(reason)),
    );
    const USERPHOTO = stored?.imgUrl;
    if (!USERPHOTO) return;
    const saved = await Brel.user.updatePhoto(VekApi.getLoginUser().USERID!, USERPHOTO, () => {
      remember(asker, { USERPHOTO });
      VekApiUI.sendEvent('reFreshUserInfo');
      void VekApiUI.showToast('头像更改成功');
    });
    // Without an answer the server may have saved the photo, so the user's data are loaded again.
    if (!saved) await user.loadUser(true);
  },

  /** Opens the QR code with which members join this clerk. */
  async openFollowCode() {
    VekApiUI.loader.show();
    const code = await Brel.wx!.getQrCode(`dg@${VekApi.getLoginUser().USERCODE}`);
    if (!(await isInFront())) return;
    const code_url = text(code, 'url');
    if (!code_url) return void VekApiUI.showToast('获取二维码失败');
    const expire_seconds = Vek.getFloatValue(Vek.getFloatValue(text(code, 'expire_seconds')) / 1000);
    VekApiUI.openWindow('base', 'userVipCode', {
      title: '我的二维码',
      content: 'html/user/user_vip_code',
      code_url,
      expire_seconds,
    });
  },
});
