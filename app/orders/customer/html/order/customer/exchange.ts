import { $, definePage } from 'core';
import { editor, startEditor } from '../../../_editor';

/** Takes back some of a bill's goods, and gives out others for them. */
export const page = definePage({
  ready() {
    const direction = () => $('.directions .checked').attr('val')!;
    startEditor({
      tooHigh: '退换货数量不能大于0',
      tooLow: '退换货数量不能小于',
      addFailed: '添加商品失败',
      direction,
    });
    // These taps must not take the cursor out of the field: that would add its goods before the direction is chosen, or twice.
    $('.directions, [tap="doSearchCode"]').on('mousedown', (event) => event.preventDefault());
  },

  async doSearchCode() {
    const code = String($('#sku').val()).trim();
    $('#sku').attr('val', code).trigger('blur');
    await editor.onScanner(code);
  },
});
