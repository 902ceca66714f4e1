import { $, definePage, doDownloadFile, getWXShopUrl, VekApi, VekApiUI } from 'core';
import { oneAtATime, text } from 'kit';
import { me } from '../../_person';
import { drawQr, getShareData, notSaved, qrPath, saveToAlbum, showOwner, showQr, showQrFailure } from '../../account/_qr';

const { imagUrl, code_url } = device.page.params;

async function download(address: string): Promise<string | undefined> {
  const file = `fs://downloads/images/qr_${me().USERID}_.png`;
  // A new download would continue an existing file, which may hold the code of the user's former store.
  await device.files.remove(file);
  const loaded = await doDownloadFile(address, file);
  return loaded ? loaded.savePath : undefined;
}

/** The QR code that a customer scans to become a member of this clerk. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    showOwner();
    if (text(VekApi.appConfig(), 'channel') === 'belvo') $('.invitation').text('扫一扫，请让我成为您的专属客服');
    await page.showCode();
  },

  async showCode() {
    if (imagUrl) return showQr(imagUrl);
    const { DEPARTID = '', USERID = '' } = me();
    const link = code_url || (await getWXShopUrl(`Vip/Bind?depot_id=${DEPARTID}&clerk_id=${USERID}`, true));
    if (link) await drawQr(`clerk_vip_code_${Date.now()}`, link);
    else showQrFailure(link === '' ? '请先配置分享地址(系统参数1070)' : '获取二维码失败', page.showCode);
  },

  getShareData,

  onRightBtnClick: oneAtATime(async () => {
    const path = qrPath();
    if (!path) return;
    const file = path.includes('/BarCodes/Qrcode') ? await download(path) : path;
    if (file) await saveToAlbum(file);
    else void VekApiUI.showToast(notSaved);
  }),
});
