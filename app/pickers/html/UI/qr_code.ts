import { $, definePage, getQrcodeImg, VekApiUI } from 'core';
import { text } from 'kit';
import { saveToAlbum } from '../../_pictures';

const [code_url, imagUrl, qr_title, qr_hint] = ['code_url', 'imagUrl', 'qr_title', 'qr_hint'].map((name) =>
  text(device.page.params, name),
);
let picture = '';

/** Shows a QR code to scan from the phone's screen: a ready picture, or one that is drawn for a text. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    $('#title').text(qr_title);
    $('#hint').text(qr_hint);
    picture = imagUrl || (code_url && (await getQrcodeImg(`qr_code_${Date.now()}`, code_url))?.savePath) || '';
    if (picture) $('img').attr('src', device.files.address(picture)).removeClass('dn');
  },

  async onRightBtnClick({ val }: { val?: string }) {
    if (val !== 'save') return;
    const isSaved = picture !== '' && (await saveToAlbum(picture));
    void VekApiUI.showToast(isSaved ? '二维码图片已经保存到系统相册' : '保存二维码图片失败');
  },

  getShareData: () => ({ contentUrl: picture, shareType: 'image' }),
});
