import { $, definePage } from 'core';
import { callWindow } from './_lines';

/** Whether the goods that are added next are a gift. */
export let isFree = false;

/** Whether a gift could not be added. The next goods then stay a gift, however often the bill is read before the next try. */
export let isOwed = false;

export const gift = definePage({
  onSetBillFree(free: boolean, owed = false) {
    isFree = free === true;
    isOwed = isFree && owed;
    callWindow('pressGiftBtn', isFree);
    $('.ch-free').toggleClass('checked', isFree);
    $('#searchKey').attr('placeholder', isFree ? '赠品的条码或款号' : '条码或款号');
  },

  toggleFree: () => gift.onSetBillFree(!isFree),
});
