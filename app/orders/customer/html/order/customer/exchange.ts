import { $, definePage } from 'core';
import { editor, startEditor } from '../../../_editor';

/** Takes back some of a bill's goods, and gives out others for them. */
export const page = definePage({
  ready() {
    const direction = () => $('.directions .checked').attr('val')!;
    startEditor({
      givesOut: true,
      tooHigh: '退换货数量不能大于0',
      tooLow: '退换货数量不能小于',
      addFailed: '添加商品失败',
      direction,
    });
    // Leaving the field adds its goods: before the direction is chosen, or once more than the button does.
    $('.directions, [tap="doSearchCode"]').on('mousedown', (event) => event.preventDefault());
  },

  async doSearchCode() {
    const code = String($('#sku').val()).trim();
    $('#sku').attr('val', code).trigger('blur');
    await editor.onScanner(code);
  },
});
