import { $, definePage, loadImageUrl, type ServerRecord, VekApi, VekApiUI } from 'core';
import { because, draw, mayLeave, mediaField, recordOf, save, text } from 'kit';
import { collocationCircle, noCollocation } from '../../_collocation';
import { loaderOf } from '../../_loading';
import { browse, type ItemPhoto, photoGrid, samplesOf } from '../../_photos';
import { postWith } from '../../_posts';
import { typedText } from '../../_writing';

const { USERID: user_id } = VekApi.getLoginUser();

let planId = '';
let collocation: ServerRecord = { id: noCollocation };
let samples: ItemPhoto[] = [];
let photos: ReturnType<typeof mediaField>;

const loadPlan = loaderOf(
  '.plan',
  'keloBrelService.service.comment.CollocationringaddQueryService',
  '获取方案信息失败',
  (data) => {
    // The user may have chosen a collocation while the plan was loading.
    if (text(collocation, 'plan_name')) return;
    const plan = recordOf(data);
    planId = text(plan, 'id') || planId;
    page.showPlan(text(plan, 'name') || '暂无配置方案', '搭配描述');
  },
);

const loadSamples = loaderOf('#samples', 'com.kelo.web.service.comment.QueryColtrByIdService', '查询失败', (data) => {
  samples = samplesOf(data);
  $('#samples').html(photoGrid(samples, 'col4'));
  loadImageUrl('#samples');
});

/** Posts an outfit for the colleagues, based on a collocation of head office or on none. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    photos = mediaField('#photos', {
      capture: { quality: 100, width: 640, height: 640 },
      full: '最多只能选择9张',
      uploadsAtOnce: true,
    });
    void loadPlan({ id: '' });
  },

  onKeyBackCall: () => mayLeave(Boolean($('#dcontent').val()) || photos.count() > 0),

  showPlan: (name: string, content: string) => void draw('.plan', 'plan', { name, content }),

  async check() {
    const chosen = await VekApiUI.ask<ServerRecord>({
      url: 'base',
      name: 'check_style_collocation',
      inWindow: true,
      eventName: 'collocation-check',
      params: { title: '选择搭配', content: 'html/community/collocation_check', filter_condition: planId },
    });
    if (chosen) page.takeCollocation(chosen);
  },

  takeCollocation(chosen: ServerRecord) {
    planId = text(chosen, 'plan_id');
    collocation = chosen;
    if (text(chosen, 'plan_name')) page.showPlan(text(chosen, 'plan_name'), text(chosen, 'content'));
    else void loadPlan({ id: '' });
    // The samples of the former collocation would mislead.
    $('#samples').empty();
    void loadSamples({ id: text(collocation, 'id') });
  },

  onPhotoClick: (_: unknown, photo: HTMLElement) => browse(samples, $(photo).index()),

  async addDisplay() {
    const content = typedText('请填写内容');
    if (!content) return;
    if (!photos.count()) return void VekApiUI.showToast('请至少上传一张效果图片');
    // A photo may still be uploading.
    const stored = await photos.upload();
    if (!stored?.length) return;
    await save({
      service: 'keloBrelService.service.comment.CollocationringInsertService',
      params: { user_id, content, collocation_id: text(collocation, 'id'), img: stored.map(({ path }) => `${path},`).join('') },
      done: '提交成功',
      failed: because('提交失败'),
      close: (result) => result,
      lookUp: postWith(stored[0]!.path, collocationCircle),
    });
  },
});
