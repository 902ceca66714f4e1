import Swiper from 'swiper';
import { Keyboard, Zoom } from 'swiper/modules';
import { $, Brel, definePage, loadImageUrl, VekApi, VekApiUI } from 'core';
import { saveToAlbum } from '../../_pictures';

const { browser_op, showShare, showSave, waterMask, waterMaskStr } = device.page.params;
const images: string[] = Array.isArray(browser_op?.images) ? browser_op.images : [];

/** What a picture shows, by the server's folder: its small picture goes along when it is shared. */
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

function createSlide(address: string): JQuery {
  const picture = $('<img isload="0" img_type="" alt="">').attr('loadsrc', address);
  picture.on('error', () => void picture.replaceWith('图片加载失败'));
  return $('<div class="swiper-slide">').append($('<div class="swiper-zoom-container">').append(picture));
}

let swiper: Swiper;

/** Shows pictures over the whole screen, one at a time. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout({ initHead: true, statusBarStyle: 'dark' });
    VekApiUI.setKeyBack(page.doKeyBack);
    $(document.body).css('backgroundColor', browser_op?.bgColor ?? '');
    // The arrow keys go through the pictures, also after something was shared.
    VekApiUI.onWindowShow(() => $('.swiper').trigger('focus'));
    $('.bar').css('paddingTop', device.facts.safeArea().top);
    $('#save').toggleClass('dn', showSave === false || !images.length);
    $('#share').toggleClass('dn', showShare === false || !images.length);
    $('.swiper-wrapper').append(images.map(createSlide));
    loadImageUrl();
    swiper = new Swiper('.swiper', {
      modules: [Keyboard, Zoom],
      zoom: true,
      keyboard: true,
      initialSlide: Number(browser_op?.activeIndex) || 0,
      on: {
        slideChange: ({ activeIndex }) => page.setIndex(activeIndex + 1),
        click: browser_op?.tapClose ? page.doKeyBack : page.hideHeader,
      },
    });
    page.setIndex(swiper.activeIndex + 1);
    // Pages of an edition write a line break this way.
    if (waterMask === true) Brel.getWaterMark(null, waterMaskStr?.replaceAll('\\00000a', '\n'));
  },

  doKeyBack: () => device.windows.close(),

  setIndex(place: number) {
    $('#place').text(images.length ? `${place}/${images.length}` : '');
  },

  /** Whoever wants to see the picture alone taps on it. */
  hideHeader() {
    $('.bar').toggleClass('away');
  },

  async onSavePhotoToLocal() {
    const address = images[swiper.activeIndex];
    if (!address) return void VekApiUI.showToast('获取图片失败');
    VekApiUI.loader.show();
    const isSaved = await saveToAlbum(address);
    VekApiUI.loader.hide(0);
    void VekApiUI.showToast(isSaved ? '保存图片到相册成功' : '保存失败');
  },

  doShare() {
    const contentUrl = images[swiper.activeIndex];
    if (!contentUrl) return;
    const thumb = VekApi.getSmallImageUrl(contentUrl, kindOf(contentUrl));
    void VekApiUI.doWxShare({ contentUrl, thumb, shareType: 'image' }, () => void VekApiUI.showToast('分享成功'));
  },
});
