/*
 * Lists the activities from the page's parameters in a pop-up and answers with the row that was
 * tapped last.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, PopUp, rowsOf } from 'kit';

const { title, shop_activities } = device.page.params;
/**
 * Stays undefined until a row is tapped, so confirming before that shows a toast instead of
 * answering.
 */
let chosen: ServerRecord | undefined;

/** Asks for one of the mall's activities. */
definePage({
  ready() {
    PopUp.open();
    if (title && typeof title === 'string') $('.sheet-title').text(title);
    const activities = rowsOf(shop_activities);
    if (activities.length) draw('.choices', 'activity', activities);
    else draw('.choices', 'empty');
  },

  close: PopUp.close,

  choose(activity: ServerRecord, row: HTMLElement) {
    chosen = activity;
    $(row).addClass('checked').siblings().removeClass('checked');
  },

  onConfirmClick() {
    if (chosen) PopUp.answer(chosen);
    else void VekApiUI.showToast('请选择商场活动');
  },
});
