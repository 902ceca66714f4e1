import { definePage, Vek, VekApiUI } from 'core';
import { draw } from 'kit';

/** A style colour with scores to mark. The scores aren't saved. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw('.goods', 'goods', Vek.getJson(device.page.params.style_info));
  },
});
