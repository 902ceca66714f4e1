// Draws a QR code into the page's `code`.
import { $, getQrcodeImg, VekApiUI } from 'core';
import { failureBlock } from 'kit';
import { me } from '../_person';

let path = '';

/** The picture of the QR code: a local file, or an address on the server. Empty while there is none. */
export const qrPath = (): string => path;

export function showQrFailure(msg: string, retry: () => unknown): void {
  path = '';
  $('.code')
    .empty()
    .append(failureBlock('nodata failed', { msg }, retry));
}

export function showQr(picture: string): void {
  path = picture;
  const image = $('<img alt="二维码">').on('error', () => showQrFailure('获取二维码失败', () => showQr(picture)));
  $('.code')
    .empty()
    .append(image.attr('src', device.files.address(picture)));
}

export async function drawQr(fileName: string, content: string): Promise<void> {
  const picture = await getQrcodeImg(fileName, content);
  if (picture) showQr(picture.imgPath);
  else showQrFailure('获取二维码失败', () => drawQr(fileName, content));
}

export function showOwner(): void {
  $('.qr-name').text(me().USERNAME ?? '');
  $('.user-code').text(me().USERCODE ?? '');
}

/** The data that the share button in the window's header sends. */
export const getShareData = () => (path ? { contentUrl: path, shareType: 'image' } : undefined);

export const notSaved = '保存二维码图片失败';

export async function saveToAlbum(file: string): Promise<void> {
  if (!file) return void VekApiUI.showToast(notSaved);
  const saved = await device.media.saveToAlbum(file);
  void VekApiUI.showToast(saved.ok ? '二维码图片已经保存到系统相册' : `${notSaved}：${saved.error}`);
}
