import { $, definePage, getSystemParameter, VekApi, VekApiUI } from 'core';
import { draw, text } from 'kit';
import { drawQr, qrPath, showQrFailure } from '../../account/_qr';

const { clerk, closePreWin, preWin } = device.page.params;
const mobile = text(clerk, 'CLERK_MOBILE');

/** The password is known only if it is still the initial one for new clerks. */
function password(): string {
  const digest = text(clerk, 'USER_PASSWORD');
  const { initialPassword = '' } = VekApi.appConfig();
  return digest && (digest === VekApi.MD5(initialPassword).toUpperCase() ? initialPassword : '*'.repeat(20));
}

/** Gives a new clerk the address of the app and her login. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    if (closePreWin === true && preWin) device.windows.close(preWin);
    draw('.account', 'account', clerk, () => ({ password: password() }));
    await page.showAddress();
  },

  async showAddress() {
    const address = await getSystemParameter('1069');
    if (!address) return showQrFailure('获取APP下载地址失败', page.showAddress);
    $('.address').text(address);
    await drawQr('appUrlCode', address);
  },

  call: () => VekApiUI.openPhone(mobile),
  sendSms: () => VekApiUI.toSendSms(mobile),

  async shareCode() {
    const picture = qrPath();
    if (!picture) return void VekApiUI.showToast('获取APP下载地址失败');
    const share = { shareType: 'image', scene: 'session', contentUrl: picture, thumb: picture } as const;
    await VekApiUI.doWxShare(share, () => void VekApiUI.showToast('分享成功'));
  },
});
