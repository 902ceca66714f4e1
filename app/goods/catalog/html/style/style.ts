/*
 * Shows one style colour with its matches, properties, pictures and video, and opens the windows
 * that belong to it. The product head reports when the goods have come and when another colour is
 * chosen; both lead to `showColor`, which starts the matches and the properties side by side.
 * These two loaders take the id from the head and compare it again after waiting, so that an
 * answer for a colour left meanwhile isn't drawn. Properties and picture addresses are kept per
 * colour, while matches are asked for anew.
 */
import { $, definePage, doPhotoBrowser, listIn, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, recordOf, request, rowsOf, text } from 'kit';
import { showDescription } from '../../../shared/description';
import { idsOf, openDetail } from '../../../shared/goodsRow';
import { productHead, type ProductHead } from '../../../shared/productHead';
import { addToBill } from '../../../shared/toBill';
import * as notes from '../../_notes';
import { basics, facts, making } from '../../_properties';

let head: ProductHead;
/** What was loaded before, by the id of the style colour. */
const pictures = new Map<string, string[]>();
/**
 * The value may be undefined, for an answer without a record. So `has` tells whether a colour was
 * loaded, and such a colour shows 暂无数据 without being asked for again.
 */
const properties = new Map<string, ServerRecord | undefined>();

/** One style colour: what it is, what goes with it, and what the staff say about it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    head = productHead(text(device.page.params, 'stycolver_id'), {
      started(goods) {
        $('.body, .foot-bar').removeClass('dn');
        // The tabs are drawn here alone. A switch of colour keeps them and just loads the notes
        // again.
        notes.drawTabs(page.getPageDatas);
        page.showColor(goods);
      },
      switched(goods) {
        page.getPageDatas();
        page.showColor(goods);
      },
      failed: (reason) => void VekApiUI.showToast(reason, () => device.windows.close(), 1500),
      showPicture: page.showPictures,
    });
  },

  showColor(goods: ServerRecord) {
    $('.video').toggleClass('dn', !text(goods, 'VIDEO_DATA'));
    void page.loadMatches();
    void page.loadProperties();
  },

  /** Also called by the pages that write highlights and reviews. */
  getPageDatas() {
    // `head` is unset until `ready` has run, and another page may call this earlier.
    const goods = head?.current();
    if (goods) notes.load(goods);
  },

  async loadMatches() {
    const stycolver_id = head.id();
    // Emptied before the request, so that the former colour's matches don't stand under the new
    // one while it runs.
    $('.strip').empty();
    const result = await request('com.kelo.app.service_style.QueryStycolverAllotService', { stycolver_id });
    if (stycolver_id !== head.id()) return;
    const strip = draw('.strip', 'match', result.success ? rowsOf(result.data) : []);
    if (!result.success) failureBlock('load-more', result, page.loadMatches).appendTo(strip);
    // A failure block counts as a child too, so the section stays visible with its retry. It is
    // hidden when a successful answer has no rows.
    $('.matches').toggleClass('dn', !strip.children().length);
  },

  async loadProperties() {
    const stycolver_id = head.id();
    const place = $('.properties').empty();
    showDescription('.description', '');
    if (!properties.has(stycolver_id)) {
      const { success, data, msg } = await request('com.kelo.app.service.clothing.QueryClothingDetailService', { stycolver_id });
      // Kept before the id is compared: an answer that comes after a switch isn't drawn, but
      // serves when its colour is chosen again.
      if (success) properties.set(stycolver_id, recordOf(data));
      if (stycolver_id !== head.id()) return;
      // A failure isn't kept, so the retry sends a new request. The place is emptied once more
      // because two loads of one colour can both get here, as when the user goes from A to B and
      // back to A before the first answer.
      if (!success)
        return void failureBlock('load-more', { msg: msg || '获取商品详细信息失败' }, page.loadProperties).appendTo(
          place.empty(),
        );
    }
    const style = properties.get(stycolver_id);
    if (!style) return void place.html('<div class="load-more">暂无数据</div>');
    place.html(facts({ ...basics, ...making }, style));
    showDescription('.description', text(style, 'fab_summary'), 'entities');
  },

  async showPictures() {
    const code = head.id();
    if (!pictures.has(code)) {
      VekApiUI.loader.show();
      const service = 'keloBrelService.service.clothing.ClothingPictureStyQueryService';
      const { success, data, msg } = await request(service, { code, code_type: 1 });
      if (!success) return void VekApiUI.showToast(msg || '获取图片组失败');
      // Entries that are empty or no text vanish: 'a.jpg', '' and null give one address.
      const addresses = (listIn(data) ?? []).flatMap((path) => (typeof path === 'string' && path ? VekApi.getImage(path) : []));
      // An empty result isn't kept either, so the next tap asks again.
      if (!addresses.length) return;
      pictures.set(code, addresses);
    }
    doPhotoBrowser({ images: pictures.get(code), showList: false, tapClose: false });
  },

  playVideo() {
    const video = text(head.current(), 'VIDEO_DATA');
    // A web address, in capitals or not, becomes the window's content itself. Other values are
    // handed to `content_pop` as HTML.
    const params = /^https?:\/\//i.test(video)
      ? { content: video, keyBackCall: false }
      : { content: 'html/UI/content_pop', contentHtml: video };
    VekApiUI.openWindow('base', 'videowin', params);
  },

  openMatch: openDetail,

  showAllMatches() {
    const stycolver_id = head.id();
    VekApiUI.openWindow('base', `styleAllots${stycolver_id}`, {
      title: '搭配款式',
      content: 'html/style/style_allots',
      stycolver_id,
    });
  },

  // These are functions because `page` doesn't exist yet while this object is being built.
  writeHighlight: (): void => page.openEntry('addStrength', '找亮点', 'html/style/add_strength'),
  writeReview: (): void => page.openEntry('addComment', '商品评论', 'html/style/add_comment'),

  openEntry(name: string, title: string, content: string) {
    const styleInfo = head.current()!;
    const { stycolver_id, style_id, color_id } = idsOf(styleInfo);
    VekApiUI.openWindow('base', name, { title, content, stycolver_id, style_id, color_id, styleInfo });
  },

  addToBill: () => addToBill(head.current()),
  praise: notes.praise,
  remove: notes.remove,
});
