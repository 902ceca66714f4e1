import { $, definePage, html, type ServerRecord, Vek, VekApi, VekApiUI, loadImageUrl } from 'core';
import { because, draw, oneOrMany, rowsOf, save, text, today } from 'kit';
import { displayCircle } from '../../_display';
import { loaderOf } from '../../_loading';
import { browse, byItem, type ItemPhoto, photoGrid, samplesOf } from '../../_photos';
import { postWith } from '../../_posts';
import { typedText } from '../../_writing';

const { DEPARTID: depot_id = '', USERID: user_id } = VekApi.getLoginUser();

/** What the store is to show in the chosen week. */
let scheme: ServerRecord | undefined;
let samples: ItemPhoto[] = [];
/** The store's photos for the items of that scheme. */
let effects: ItemPhoto[] = [];
/** The store's photos for other weeks. They are shown again when the clerk returns to their week. */
let others: ItemPhoto[] = [];

const itemsOf = (one: ServerRecord) => rowsOf(Vek.getVal(one, 'item_list', '1'));

const loadScheme = loaderOf('.scheme', 'keloBrelService.service.comment.DisPlayaddByQueryService', '获取陈列方案失败', (data) =>
  page.showScheme(oneOrMany(data)[0]),
);

/** A store shows how it has carried out the display scheme of a week. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    void page.loadWeek(today());
  },

  loadWeek: (time: string) => loadScheme({ user_id, depot_id, time }),

  showScheme(found: ServerRecord = {}) {
    scheme = text(found, 'id') ? found : undefined;
    $('.posting').toggleClass('dn', !scheme);
    if (!scheme) return void $('.scheme').html(html`<div class="nodata">本周尚未配置陈列方案</div>`);
    draw('.scheme', 'scheme', scheme);
    samples = samplesOf(itemsOf(scheme));
    $('#samples').html(samples.length ? photoGrid(samples, 'col4') : html`<div class="nodata">暂无图片</div>`);
    loadImageUrl('#samples');
    const photos = [...effects, ...others];
    const asked = itemsOf(scheme).flatMap((item) => photos.filter(({ ID }) => ID === text(item, 'id')));
    others = photos.filter((photo) => !asked.includes(photo));
    page.showEffects(asked);
  },

  showEffects(photos: ItemPhoto[]) {
    effects = byItem(photos);
    const adder = html`<div class="photo-add" tap="onAddPhoto" role="button" aria-label="添加效果图" hint="图片"></div>`;
    $('#effects').html(photoGrid(effects, 'col4', true, adder));
    loadImageUrl('#effects');
  },

  async onChooseWeek() {
    const day = await VekApiUI.ask<string>({
      url: 'base',
      name: 'display_circle_add_choose_week',
      inWindow: true,
      eventName: 'onDisplayCircleChooseWeek',
      params: { title: '选择陈列方案', content: 'html/community/display_circle_add_choose_week' },
    });
    if (day) void page.loadWeek(day);
  },

  async onAddPhoto() {
    const photos = await VekApiUI.ask<ItemPhoto[]>({
      url: 'base',
      name: 'display_circle_add_upload',
      inWindow: true,
      eventName: 'onDisplayCircleUploadPhoto',
      params: {
        title: '上传效果图',
        content: 'html/community/display_circle_add_upload',
        rightBtnIcon: 'icon-f015',
        fontSize: '2.0rem',
        schemeInfo: { ...scheme, allImg: samples, upImgs: effects },
      },
    });
    if (photos) page.showEffects(photos);
  },

  onPhotoClick(_: unknown, photo: HTMLElement) {
    browse($(photo).closest('#samples').length ? samples : effects, $(photo).index());
  },

  onDelPhoto(_: unknown, cross: HTMLElement) {
    const deleted = effects[$(cross).closest('.photo').index()];
    page.showEffects(effects.filter((photo) => photo !== deleted));
  },

  async addDisplay() {
    const content = typedText('请填写内容');
    if (!content || !scheme) return;
    const data = itemsOf(scheme).flatMap((item) => {
      const display_items_id = text(item, 'id');
      const photos = effects.filter(({ ID }) => ID === display_items_id);
      return photos.length ? { display_items_id, img: photos.map(({ IMG_URL }) => IMG_URL).join() } : [];
    });
    if (!data.length) return void VekApiUI.showToast('请至少选择一项上传效果图片');
    await save({
      service: 'keloBrelService.service.comment.DisplayInsertService',
      params: { user_id, content, scheme_id: text(scheme, 'id'), data: JSON.stringify(data) },
      done: '提交成功',
      failed: because('提交失败'),
      close: (result) => result,
      lookUp: postWith(data[0]!.img.split(',')[0]!, displayCircle),
    });
  },
});
