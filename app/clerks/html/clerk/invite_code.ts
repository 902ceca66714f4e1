import { definePage, VekApi, VekApiUI } from 'core';
import { me, showPerson } from '../../_person';
import { drawQr, showQrFailure } from '../../account/_qr';

/** The QR code with which members follow this clerk. The page loads the code itself. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showPerson(me());
    await page.showCode();
  },

  async showCode() {
    const link = await VekApi.getUserQrcode();
    if (link?.Url) await drawQr('invitecode', link.Url);
    else showQrFailure('获取我的二维码失败', page.showCode);
  },
});
