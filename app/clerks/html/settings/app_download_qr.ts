import { $, definePage, VekApi, VekApiUI } from 'core';
import { drawQr } from '../../account/_qr';

/** The QR code with which a colleague can download the app. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    const { appname = '', appid = '', update_url } = VekApi.appConfig();
    $('.qr-name').text(appname);
    $('.qr-caption').text(`扫一扫二维码，可下载${appname || 'APP'}客户端`);
    await drawQr(`qr_code_${Date.now()}`, `${update_url}/down.php?appid=${encodeURIComponent(appid)}`);
  },
});
