import { definePage, VekApiUI } from 'core';
import { draw, form, mediaField, mediaGrid, mediaOf, save, text } from 'kit';

const { problem = {}, isReadOnly } = device.page.params;
const kinds = [
  { code: '1', name: '陈列' },
  { code: '2', name: '卫生' },
];
const had = mediaOf(text(problem, 'imgs'), text(problem, 'videos'));
const attachments = mediaField('#media', { takes: 'all', limit: 4, media: had });

/** An example of a form with everything that forms have: the user reports a problem in a store, or changes the report. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    form.fillFrom(problem, { kind: 'kind_name' });
    if (isReadOnly) form.lock();
    draw('#saved', 'media-grid', { media: mediaGrid(had, { limit: 3 }) });
  },

  chooseKind: () => form.choose('kind', '类型', kinds, ['code', 'name']),
  chooseDay: () => form.chooseDate('day'),

  /** Called after a tap on the button of the footer `foot_commit_btn`. */
  async onFootCommitBtn() {
    if (form.isMissing({ title: '请输入标题', kind: '请选择类型' })) return;
    const media = await attachments.upload();
    if (!media) return;
    const params = { ...form.values(), attach: JSON.stringify(media) };
    const saved = await save({ service: 'trial.SaveProblem', params, done: '保存成功', close: true });
    if (saved) VekApiUI.sendEvent('onProblemSaved', {});
  },
});
