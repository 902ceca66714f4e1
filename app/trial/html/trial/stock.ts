import { $, definePage, VekApiUI } from 'core';

/** A goods row that unfolds into its stock. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#name').text(device.page.params.stycolver_id);
  },
  open() {
    void VekApiUI.getStockHtml({ el: '#goods', stycolver_id: device.page.params.stycolver_id, sumKey: ['REQ_NUM'] });
  },
});
