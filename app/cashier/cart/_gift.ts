import { $, definePage } from 'core';
import { callWindow } from './_lines';

/** Whether the goods that are added next are a gift. */
export let isFree = false;

export const gift = definePage({
  onSetBillFree(free: boolean) {
    isFree = free === true;
    callWindow('pressGiftBtn', isFree);
    $('.ch-free').toggleClass('checked', isFree);
    $('#searchKey').attr('placeholder', isFree ? '赠品的条码或款号' : '条码或款号');
  },

  toggleFree: () => gift.onSetBillFree(!isFree),
});
