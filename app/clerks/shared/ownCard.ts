// The user's own card, here and on the home tab: she can change her photo, and show the QR code with which members join her.
import { Brel, getUserInfo, VekApi, VekApiUI, VekUploader } from 'core';
import { isInFront, number, text } from 'kit';
import { me, remember } from '../_person';

/** Makes an uploaded picture the user's photo, on the home tab too. A failure is shown. */
export async function saveOwnPhoto(path: string): Promise<boolean> {
  const { USERID = '' } = me();
  let isSaved = false;
  await Brel.user.updatePhoto(USERID, path, () => void (isSaved = true));
  // Without an answer the server may have saved the photo, so it is asked for the present one.
  const USERPHOTO = isSaved ? path : text(await getUserInfo(undefined, () => {}), 'user_img');
  if (USERPHOTO) remember(USERID, { USERPHOTO });
  VekApiUI.sendEvent('reFreshUserInfo');
  return isSaved;
}

/** Uploads a picture of this phone and makes it the user's photo. */
export async function uploadOwnPhoto(file: string): Promise<void> {
  const [stored] = await VekUploader.uploadUser(file, (isStored, reason) => isStored || VekApiUI.showToast(reason));
  if (stored?.imgUrl && (await saveOwnPhoto(stored.imgUrl))) void VekApiUI.showToast('头像更改成功');
}

/** Opens the QR code. In one edition another platform makes it. */
export async function openFollowCode(): Promise<void> {
  VekApiUI.loader.show();
  const code = await (Brel.wx ? Brel.wx.getQrCode(`dg@${me().USERCODE}`) : VekApi.getUserQrcode());
  if (!code || !(await isInFront())) return;
  const code_url = text(code, 'url');
  if (!code_url) return void VekApiUI.showToast('获取二维码失败');
  VekApiUI.openWindow('base', 'userVipCode', {
    title: '我的二维码',
    content: 'html/user/user_vip_code',
    code_url,
    expire_seconds: VekApi.getFloatValue(number(code, 'expire_seconds') / 1000),
  });
}
