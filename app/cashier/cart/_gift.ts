import { $, definePage } from 'core';

/** The next goods are given away. */
export let isFree = false;

export const gift = definePage({
  onSetBillFree(free: boolean) {
    isFree = free === true;
    $('.ch-free').toggleClass('checked', isFree);
    $('#searchKey').attr('placeholder', isFree ? '赠品的条码或款号' : '商品条码或款号');
  },

  toggleFree: () => gift.onSetBillFree(!isFree),
});
