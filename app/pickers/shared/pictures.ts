// Pictures over the whole screen, with pictures.css. The page has `<div class="swiper" tabindex="-1"><div
// class="swiper-wrapper"></div></div>` and a `<div class="bar">` above them.
import Swiper from 'swiper';
import { Keyboard, Zoom } from 'swiper/modules';
import { $, loadImageUrl, VekApiUI } from 'core';

function createSlide(address: string): JQuery {
  const picture = $('<img isload="0" img_type="" alt="">').attr('loadsrc', address);
  picture.on('error', () => void picture.replaceWith('图片加载失败'));
  return $('<div class="swiper-slide">').append($('<div class="swiper-zoom-container">').append(picture));
}

interface Handlers {
  /** Called with the position of the picture that is shown, from 0: at once, and after each change. */
  shown: (index: number) => void;
  tapped: () => void;
}

/** Shows pictures one at a time, to go through and to enlarge. `activeIndex` of the result is the one that is shown. */
export function showPictures(images: string[], start: number, { shown, tapped }: Handlers): { activeIndex: number } {
  // The arrow keys go through the pictures, even after another page was in front.
  VekApiUI.onWindowShow(() => $('.swiper').trigger('focus'));
  $('.bar').css('paddingTop', device.facts.safeArea().top);
  $('.swiper-wrapper').append(images.map(createSlide));
  loadImageUrl();
  const swiper = new Swiper('.swiper', {
    modules: [Keyboard, Zoom],
    zoom: true,
    keyboard: true,
    initialSlide: start,
    on: { slideChange: ({ activeIndex }) => shown(activeIndex), click: tapped },
  });
  shown(swiper.activeIndex);
  return swiper;
}

/** Hides the bar, to show the picture alone, or shows it again. */
export const toggleBar = (): void => void $('.bar').toggleClass('away');
