/*
 * Loads what the server has for one item of a report, lets the inspector change it and sends it
 * back whole. The score cells are drawn before the reading, because filling in the saved score
 * needs a cell to choose. The form and its buttons appear after the reading succeeds, and by then
 * `boxes` is set, which `onSave` relies on.
 */
import { $, definePage, html, VekApiUI } from 'core';
import { because, covered, failureBlock, form, number, oneAtATime, recordOf, request, save, text } from 'kit';
import { type MediaBoxes, mediaBoxes } from '../../../shared/mediaBoxes';
import { isChecked } from '../../../shared/planItems';

/**
 * The id falls back to the one in `info` when the opener passes none.
 */
const { report_id, info, plan_detail_id = text(info, 'PLAN_DETAIL_ID') } = device.page.params;
const services = 'MiraBrelService.checkDepot';
const of = (name: string) => text(info, name);
const fullScore = number(info, 'TOTAL_SCORE');
let boxes: MediaBoxes;

/** Here an inspector rates one item of a plan, and saves it as a whole. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.type-name').text(of('type_name'));
    $('.item-name').text(of('ITEM_NAME'));
    $('.item-remark').text(of('ITEM_REMARK'));
    if (isChecked(info)) $('.mark').html('<i class="tag success">已评</i>');
    page.setTotalScore();
    void page.getPlanItemDetailInfo();
  },

  /**
   * One cell for each whole point from 0 on. An item without points has only the cell 0, because it couldn't be saved without a
   * score.
   */
  setTotalScore() {
    // A full score of 5 gives the cells 0 to 5, and 4.5 gives 0 to 4.
    const scores = Array.from({ length: Math.max(0, Math.floor(fullScore)) + 1 }, (_, score) => score);
    $('.scores').html(html`${scores.map((one) => html`<span class="vek-op" tap="onVekOpClick" val="${one}">${one}</span>`)}`);
    if (fullScore > 0) $('.full-score').text(`满分${fullScore}`);
  },

  async getPlanItemDetailInfo(): Promise<void> {
    const result = await covered(request(`${services}.QueryReportItemsService`, { plan_detail_id, report_id }));
    // Takes away the block of an earlier failure, so that repeated tries don't pile up.
    $('.saved').empty();
    if (!result.success) {
      const reason = { msg: '查询项目数据失败' };
      return void $('.saved').append(failureBlock('nodata failed', reason, page.getPlanItemDetailInfo));
    }
    const saved = recordOf(result.data);
    const score = text(saved, 'score');
    form.fill('remark', text(saved, 'remark'));
    // "3.00" becomes "3", which matches the `val` of a cell. An empty score must stay empty, since
    // `Number` would turn it into a 0 that nobody gave.
    form.fill('score', score && String(Number(score)));
    // An item without a saved result starts with "1".
    form.fill('result', text(saved, 'result') || '1');
    const media = { photos: text(saved, 'imgs'), videos: text(saved, 'video_url') };
    boxes = mediaBoxes('.media', { ...media, needsPhoto: of('UPLOAD_IMG') === '1' });
    $('form, .foot-bar').removeClass('dn');
  },

  clearRemark: () => form.fill('remark', ''),

  onSave: oneAtATime(async () => {
    // The score is checked before the upload, so that no files are sent for an entry that can't be
    // saved.
    if (form.isMissing({ score: '请先评分' })) return;
    const media = await boxes.upload();
    if (!media) return;
    // The files go up first, because the entry carries what the upload returned for them. If that
    // gives nothing, nothing is saved.
    await save({
      service: `${services}.SaveCheckDepotReportItemsService`,
      params: {
        report_id,
        plan_detail_id,
        total_score: of('TOTAL_SCORE'),
        type_name: of('type_name'),
        item_name: of('ITEM_NAME'),
        item_remark: of('ITEM_REMARK'),
        ...form.values(),
        upload_img: of('UPLOAD_IMG'),
        imgs: media.photos,
        video_url: media.videos,
      },
      done: '保存成功',
      failed: because('保存失败'),
      close: true,
      repeatable: true,
    });
  }),
});
