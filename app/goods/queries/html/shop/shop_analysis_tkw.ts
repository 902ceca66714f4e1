/*
 * Shows how one featured style has sold, with its pictures, its stores and its clerks. The two
 * lists are asked for side by side. The style has no request of its own: its heading and pictures
 * are drawn from the first store's record once the stores have arrived. The picture paths are then
 * kept for the full-screen viewer.
 */
import { $, createRows, datesOf, definePage, doPhotoBrowser, loadImageUrl, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, list, startCarousel, text } from 'kit';
import { ownStore } from '../../_asking';
import { inOwnScope, salesFields, wholeDays } from '../../_featured';

const { style_id, beg_date, end_date, depot_id } = device.page.params;

/**
 * In the same order as the slides, so that a slide's index also finds its picture in the viewer.
 */
let pictures: string[] = [];

/** How one featured style has sold, by store and by clerk. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // A period of a single day is written as one date and not as a range.
    $('.period').text(beg_date === end_date ? beg_date : `${beg_date} ~ ${end_date}`);
    page.getShop();
    page.getStyles();
  },

  getShop() {
    list({
      service: inOwnScope('QueryClothingMainStyleAnalysisDetailService'),
      query: { pageindex: 1, pagesize: 15, style_id, ...wholeDays(beg_date, end_date), check_name: '' },
      at: '.stores',
      row: 'store',
      fields: salesFields,
      // Without any store there is no record to take the style from, so the heading isn't drawn.
      loaded: ({ rows: [first] }) => first && page.showStyle(first),
    });
  },

  getStyles() {
    list({
      service: inOwnScope('QueryClothingMainStyleClerkAnalysisService'),
      pageSize: 15,
      query: ({ page: pageindex, size: pagesize }) => ({
        pageindex,
        pagesize,
        date_str: datesOf('1', false).date,
        style_id,
        depot_id: depot_id || ownStore(),
        order_type: 1,
        check_name: '',
      }),
      at: '.clerks',
      row: 'clerk',
      fields: salesFields,
    });
  },

  /** Shows the style, which every store's record names. */
  showStyle(style: ServerRecord) {
    $('.featured').removeClass('dn');
    draw('.style', 'style', style, salesFields);
    // Splitting an empty text gives one empty entry, so the filter is what makes "no pictures" an
    // empty list. "a.jpg,,b.jpg" gives two paths.
    pictures = text(style, 'imgList', 'stycolver_img').split(',').filter(Boolean);
    const slides = createRows(
      VekApiUI.getTemplateByID('picture'),
      pictures.map((path, index) => ({ path, index })),
    );
    $('.pictures').toggleClass('dn', !slides.length);
    startCarousel('.pictures', slides);
    loadImageUrl(slides);
  },

  onPhotoClick({ index }: { index: number }) {
    // Nothing may be dropped here, or `activeIndex` would point to another picture.
    const images = pictures.map((path) => VekApi.getImage(path));
    doPhotoBrowser({ images, activeIndex: index, showList: false, tapClose: false, showShare: false });
  },
});
