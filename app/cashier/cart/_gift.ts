import { $, definePage } from 'core';
import { callWindow } from './_lines';

/** The next goods are given away. */
export let isFree = false;

/** A gift has failed to get on the bill. It stays one, however often the bill is read before the next try. */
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
