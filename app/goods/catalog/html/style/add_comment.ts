/*
 * Collects a star rating with further form values for a style colour and submits them as one
 * entry.
 */
import { $, definePage, VekApiUI } from 'core';
import { draw, form, text } from 'kit';
import { startEntry, submitEntry } from '../../_entry';

/**
 * 0 means not rated yet, and submit() then refuses.
 */
let score = 0;

/** Lets a member of the staff rate a style colour. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    await startEntry('ShowStyleClothingService', 'content_list', (labels) =>
      draw('.vek-ops', 'label', labels, (label) => ({ name: text(label, 'label_name', 'content') })),
    );
  },

  rate(_record: unknown, star: HTMLElement) {
    // The third star has index 2, so score becomes 3 and the stars at 0, 1 and 2 light up.
    score = $(star).index() + 1;
    $('.stars > button').attr('class', (at) => (at < score ? 'icon-star-on' : 'icon-star'));
  },

  async submit() {
    if (score) await submitEntry('AddClothingCommentService', { score, ...form.values() });
    else void VekApiUI.showToast('请先评分', 1000);
  },
});
