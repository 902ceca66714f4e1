/*
 * Registers two page handlers, one for replacing the user's photo and one for showing a QR code.
 * The photo is picked, uploaded and then saved to the user, and a step without a result ends the
 * chain.
 */
import { Brel, definePage, getPhoto, Vek, VekApi, VekApiUI, VekUploader } from 'core';

/** What a clerk does with the own card. */
definePage({
  async changePhoto() {
    const photo = await getPhoto({ quality: 100, width: 320, height: 320 });
    if (!photo) return;
    const [stored] = await VekUploader.uploadUser(photo.path, (isStored, reason) => void (isStored || VekApiUI.showToast(reason)));
    if (!stored?.imgUrl) return;
    const isSaved = await Brel.user.updatePhoto(VekApi.getLoginUser().USERID!, stored.imgUrl);
    // Sent only once the new address is saved.
    if (isSaved) VekApiUI.sendEvent('reFreshUserInfo');
  },

  /** The code by which a member becomes this clerk's. */
  async openFollowCode() {
    VekApiUI.loader.show();
    const { url: code_url, expire_seconds } = await Brel.wx!.getQrCode(`dg@${VekApi.getLoginUser().USERCODE}`);
    if (!code_url) return void VekApiUI.showToast('获取二维码失败');
    // `expire_seconds` is divided by 1000 for the window: 1800000 becomes 1800.
    VekApiUI.openWindow('base', 'userVipCode', {
      title: '我的二维码', content: 'html/user/user_vip_code', code_url, expire_seconds: Vek.getFloatValue(expire_seconds / 1000),
    });
  },
});
