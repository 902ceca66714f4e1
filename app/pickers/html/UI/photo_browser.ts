import { $, Brel, definePage, VekApi, VekApiUI } from 'core';
import { covered } from 'kit';
import { saveToAlbum } from '../../_pictures';
import { showPictures, toggleBar } from '../../shared/pictures';

const { browser_op, showShare, showSave, waterMask, waterMaskStr } = device.page.params;
const images: string[] = Array.isArray(browser_op?.images) ? browser_op.images : [];

/** The kind of picture in each of the server's folders. When a picture is shared, its small version is found by this kind. */
const folders: Record<string, string> = {
  User: 'user',
  VIP: 'vip',
  'DepotDisplay/Original': 'depotdisplay',
  Department: 'depot',
  Brand: 'brand',
  Attachment: 'attachment',
};
const kindOf = (address: string) =>
  Object.entries(folders).find(([folder]) => address.includes(`/UploadFiles/${folder}/`))?.[1] ?? 'style';

let pictures: ReturnType<typeof showPictures>;

/** Shows pictures over the whole screen, one at a time. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ initHead: true, statusBarStyle: 'dark' });
    VekApiUI.setKeyBack(page.doKeyBack);
    $(document.body).css('backgroundColor', browser_op?.bgColor ?? '');
    $('#save').toggleClass('dn', showSave === false || !images.length);
    $('#share').toggleClass('dn', showShare === false || !images.length);
    pictures = showPictures(images, Number(browser_op?.activeIndex) || 0, {
      shown: (index) => page.setIndex(index + 1),
      tapped: browser_op?.tapClose ? page.doKeyBack : toggleBar,
    });
    // Pages of an edition write a line break as "\00000a".
    if (waterMask === true) Brel.getWaterMark(null, waterMaskStr?.replaceAll('\\00000a', '\n'));
  },

  doKeyBack: () => device.windows.close(),

  setIndex(place: number) {
    $('#place').text(images.length ? `${place}/${images.length}` : '');
  },

  async onSavePhotoToLocal() {
    const address = images[pictures.activeIndex];
    if (!address) return void VekApiUI.showToast('获取图片失败');
    const isSaved = await covered(saveToAlbum(address));
    void VekApiUI.showToast(isSaved ? '保存图片到相册成功' : '保存失败');
  },

  doShare() {
    const contentUrl = images[pictures.activeIndex];
    if (!contentUrl) return;
    const thumb = VekApi.getSmallImageUrl(contentUrl, kindOf(contentUrl));
    void VekApiUI.doWxShare({ contentUrl, thumb, shareType: 'image' }, () => void VekApiUI.showToast('分享成功'));
  },
});
