/*
 * Opens as a popup that names a SKU and lists the stores nearby that have it.
 */
import { $, definePage } from 'core';
import { list, PopUp } from 'kit';

const { depot_id, clothing_id, stycolver_id, color_name, size_name } = device.page.params;

/** The stores nearby that have a SKU. */
export const page = definePage({
  ready() {
    PopUp.open(page.hide);
    // Missing parts are dropped first, so they leave no double spaces.
    $('.sku-info').text([stycolver_id, color_name, size_name].filter(Boolean).join(' '));
    list({ service: 'com.kelo.utils.stock.QueryAreaClothingStockDepotService', query: { depot_id, clothing_id } });
  },

  leave: PopUp.leave,
  close: PopUp.close,
  hide: () => PopUp.answer(-1),
});
