import { $, definePage, VekApiUI } from 'core';

/** A row of goods that unfolds to show its stock. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#name').text(device.page.params.stycolver_id);
  },
  open() {
    void VekApiUI.getStockHtml({ el: '#goods', stycolver_id: device.page.params.stycolver_id, sumKey: ['REQ_NUM'] });
  },
});
