/*
 * Starts the shared editor with the direction fixed at '1', and lets Enter leave the code field,
 * which enters the code.
 */
import { $, definePage } from 'core';
import { startEditor } from '../../../_editor';

/** Takes back some of a bill's goods. */
export const page = definePage({
  ready() {
    startEditor({
      tooHigh: '退货数量不能大于0',
      tooLow: '退货数量不能小于',
      addFailed: '加入退货商品失败',
      direction: () => '1',
    });
    $('#sku').on('keyup', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()));
  },
});
