/*
 * Shows one item of a store visit, to be read once the report was handed in and to be filled in
 * before that. `load` fetches the evaluation and either draws it or passes it to `edit`, which
 * sets `log_id` and `boxes` and only then uncovers the form and its button. `onCmmit` relies on
 * both being set. After saving it has the items page load its list anew.
 */
import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, draw, failureBlock, form, oneAtATime, recordOf, request, save, text } from 'kit';
import { photosAndVideos } from '../../../shared/media';
import { type MediaBoxes, mediaBoxes } from '../../../shared/mediaBoxes';
import { pathsIn } from '../../../shared/paths';
import { drawScores } from '../../../shared/scores';

const { depot_id, detail_id, log_state, index, name } = device.page.params;
const services = 'com.kelo.app.service_ckdepot';
/** True when the report was handed in and can only be read. */
const isCommitted = String(log_state) === '1';

let log_id = '';
let boxes: MediaBoxes;

/** What an inspector found at one item of a store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (index && name) $('.item-name').text(`${index}、${name}`);
    drawScores('.scores');
    void page.load();
  },

  async load(): Promise<void> {
    const whose = { depot_id, detail_id, user_id: VekApi.getLoginUser().USERID };
    const result = await covered(request(`${services}.VqQueryEvaluateInfoService`, whose));
    // The retry in the failure block calls `load` again, so the old block has to go before
    // anything new is drawn.
    $('.saved').empty();
    const evaluation = recordOf(result.data);
    if (!result.success || !evaluation) {
      const reason = { msg: result.msg || '获取巡店内容失败' };
      return void $('.saved').append(failureBlock('nodata failed', reason, page.load));
    }
    const media = { photos: pathsIn(evaluation, 'picPath_Array'), videos: pathsIn(evaluation, 'videoPath_Array') };
    if (isCommitted) return void draw('.saved', 'evaluation', evaluation, () => photosAndVideos(media.photos, media.videos));
    page.edit(evaluation, media);
  },

  edit(evaluation: ServerRecord, media: { photos: string; videos: string }) {
    log_id = text(evaluation, 'log_id');
    form.fill('content', text(evaluation, 'content'));
    form.fill('score', text(evaluation, 'score'));
    // Saved files open their box even if the item doesn't ask for that kind. With `isPicture` at
    // '0' and one saved photo the limit is still 6, and the photo stays in sight.
    const takes = (kind: string, saved: string) => text(evaluation, kind) === '1' || saved !== '';
    boxes = mediaBoxes('.media', {
      ...media,
      size: 640,
      photoRule: takes('isPicture', media.photos) ? { limit: 6, full: '最多只能上传6张', hint: '最多6张' } : null,
      videoRule: takes('isVideo', media.videos)
        ? { limit: Infinity, longest: 6, tooLong: '视频时长不能超过6秒', hint: '每个最长6秒' }
        : null,
    });
    $('form, .foot-bar').removeClass('dn');
  },

  clearContent: () => form.fill('content', ''),

  onCmmit: oneAtATime(async () => {
    // Takes away blanks, because a text of blanks alone would hide the hint in the box.
    form.fill('content', form.value('content'));
    if (form.isMissing({ score: '请先评分', content: '请先填写评论内容' })) return;
    // Comes after the check, so that nothing is uploaded for an incomplete form. There is no
    // result when the inspector declines to save without the failed files.
    const media = await boxes.upload();
    if (!media) return;
    const saved = await save({
      service: `${services}.VqAddCkDepotEvaluateService`,
      params: { ...form.values(), picPath: media.photos, videoPath: media.videos, log_id, detail_id, depot_id },
      done: '保存成功',
      failed: '提交失败',
      close: true,
      repeatable: true,
    });
    if (saved) void VekApiUI.callFunction('inspection_items', 'content', 'refresh');
  }),
});
