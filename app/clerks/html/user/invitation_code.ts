import { $, definePage, VekApiUI } from 'core';
import { recordOf, request, text } from 'kit';
import { drawQr, getShareData, qrPath, saveToAlbum, showOwner, showQrFailure } from '../../account/_qr';

/** The code with which a new colleague registers for the user's store. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showOwner();
    await page.showCode();
  },

  async showCode() {
    const { success, msg, data } = await request('mira-service-mobile/api/mobile/register/get/code', { method_type: 'GET' });
    const code = success && text(recordOf(data), 'codeId');
    if (!code) return showQrFailure((!success && msg) || '获取邀请码失败', page.showCode);
    $('.qr-text').text(code);
    await drawQr(`invitation_code_${Date.now()}`, code);
  },

  getShareData,
  onRightBtnClick: () => saveToAlbum(qrPath()),
});
