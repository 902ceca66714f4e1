/*
 * Collects a text for each item of a style colour, plus photos, and submits them together. The
 * items are loaded first, and their order ties each text field to its item.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, flag, mediaField, oneAtATime, text } from 'kit';
import { startEntry, submitEntry } from '../../_entry';

const photos = mediaField('#photos', { capture: { width: 640, height: 640, quality: 100 }, full: '最多只能选择9张' });
let items: ServerRecord[] = [];

/** Lets a member of the staff write down what sells a style colour. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    await startEntry('ShowStyleClothingAndItemService2', 'items_list', (rows) => {
      items = rows;
      draw('.items', 'item', items, (item) => ({ must: flag(item, 'ismust') ? 'must' : '' }));
    });
  },

  submit: oneAtATime(async () => {
    const inputs = $<HTMLTextAreaElement>('.items textarea').toArray();
    // Fields and items are matched by position, so there must be one field per item in the same
    // order.
    const missing = inputs.find(({ value }, at) => !value && flag(items[at], 'ismust'));
    if (missing) {
      void VekApiUI.showToast('请先填写该项内容', 1000);
      return missing.focus();
    }
    // The buttons are numbered from 1, so 2 is the one that submits.
    if ((await device.dialogs.confirm({ title: '', text: '是否确定要提交商品亮点？', buttons: ['取消', '提交'] })) !== 2) return;
    const stored = await photos.uploadOrRetry();
    // Without a finished upload nothing is submitted.
    if (!stored) return;
    // Empty fields are left out: texts 'soft' and '' for items 7 and 8 give [['7', 'soft']].
    const pairs = inputs.flatMap(({ value }, at) => (value ? [[text(items[at], 'item_id', 'id'), value]] : []));
    const img = stored.map(({ path }) => path).join();
    await submitEntry('AddStyleEvaluateService', { content_Array: JSON.stringify(pairs), ...(img && { img }) });
  }),
});
