/*
 * Draws the account that the opening page has handed over in `objs`, without a request of its own,
 * and leads on to the bound cards, the plans and the log.
 */
import { definePage, VekApiUI } from 'core';
import { draw, money, text } from 'kit';
import { openPlans } from '../../_plans';

/** The balance of the user's own stored-value cards. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw('.record', 'record', device.page.params.objs, (account) => ({ balance: money(text(account, 'AMOUNT')) }));
  },

  onBindNum: () => VekApiUI.openWindow('base', 'my_the_card', { title: '我的储值卡', content: 'html/kqf/my_the_card' }),
  onGmCard: openPlans,
  onRightBtnClick: () =>
    VekApiUI.openWindow('base', 'the_card_detail', { title: '储值明细', content: 'html/kqf/the_card_detail' }),

  onKeyBackCall(): boolean {
    // The list of bought cards listens for this event and refreshes itself.
    VekApiUI.sendEvent('BackData');
    return true;
  },
});
