/*
 * Shows one prize and leads to its order form, passing style_id and id on unchanged. The bar at
 * the foot is revealed once the prize has loaded, and its button stays disabled unless if_can is
 * exactly "true".
 */
import { $, definePage, VekApiUI } from 'core';
import { number, record, richText, text } from 'kit';
import { ofPrize } from '../../_prizes';

const { style_id, id } = device.page.params;

/** A prize that staff can get for their gold. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      ...ofPrize(),
      fields: (prize) => ({ gold: number(prize, 'exchange_sum'), description: richText(text(prize, 'style_des'), 'uri') }),
      loaded(prize) {
        $('.foot-bar').removeClass('dn');
        $('.price').text(number(prize, 'exchange_sum'));
        $('.foot-bar .btn').prop('disabled', text(prize, 'if_can') !== 'true');
      },
    });
  },

  toBuy() {
    const params = { title: '提交订单', content: 'html/clerk/conversion_shop_buy', style_id, id };
    VekApiUI.openWindow('base', 'conversion_shop_buy', params);
  },
});
