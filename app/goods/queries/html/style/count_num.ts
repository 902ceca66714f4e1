/*
 * Lets a clerk count the sizes of a style colour by hand. Choosing a colour in the product head
 * asks for that colour's table, and once it is drawn its fields get back the counts typed earlier.
 * Those counts live in one map for all colours, which each input updates.
 */
import { $, bindNumber, definePage, Vek, VekApiUI } from 'core';
import { onPull, text } from 'kit';
import { productHead } from '../../../shared/productHead';
import { ownStore } from '../../_asking';
import { skuTable } from '../../_skuTable';

const { stycolver_id = '', style_id = '', stylever_id = '', color_id } = device.page.params;

/** The counts by SKU, so that they stay when the clerk looks at another colour. */
const counts = new Map<string | null, string>();
/**
 * Looked up anew at each call, because a newly drawn table brings other fields.
 */
const fields = () => $<HTMLInputElement>('input.sku-num').toArray();

let sizes: ReturnType<typeof skuTable>;

/** A sheet to count a style colour on. The counts aren't saved, and are lost when the page closes. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    productHead(stycolver_id, {
      query: { style_id, stylever_id, ...(color_id && { color_id }) },
      colorQuery: { style_id, stylever_id },
      hasDescription: true,
      switched: (goods) => page.getStyleStocks(text(goods, 'STYCOLVER_ID')),
    });
    // The table must exist before `getStyleStocks` is called at the end of `ready`.
    sizes = skuTable({
      service: 'Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_StockByStyleColor',
      query: { depot_code: ownStore() },
      rows: ({ data }) => data,
      totals: { DEPOT_STOCK_NUM: 'DEPOT_STOCK_NUM', SALE_NUM: 'SALE_NUM' },
      drawn: page.prepareFields,
    });
    onPull(sizes.refresh);
    $('.skus').on('input', page.onSkuNumChange);
    page.getStyleStocks(stycolver_id);
  },

  getStyleStocks: (id: string) => void sizes.show(id),

  prepareFields() {
    for (const field of fields()) {
      bindNumber(field, { min: 0 });
      // A SKU that hasn't been counted yet gets an empty field, not a 0.
      field.value = counts.get(field.getAttribute('clothing_id')) ?? '';
    }
    // Setting a value from code fires no input event, so the total has to be worked out here.
    page.onSkuNumChange();
  },

  onSkuNumChange() {
    for (const field of fields()) counts.set(field.getAttribute('clothing_id'), field.value);
    // Only the fields on the page are added. Counts of 3 and 2 give 5, even if the map still holds
    // counts of another colour.
    const total = fields().reduce((sum, { value }) => sum + Vek.getFloatValue(value), 0);
    $('.sum-table-sumrow .sku-num').text(Vek.getFloatValue(total));
  },
});
