import { Dates, definePage, VekApiUI } from 'core';
import { draw, text } from 'kit';

const { withdraw, cash_number } = device.page.params;

/** Confirms that a withdrawal is in progress. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const account = `${text(withdraw, 'trade_channel')}(${text(withdraw, 'account_number').slice(-4)})`;
    draw('.record', 'record', { cash_number, account, time: Dates.format(new Date(), 'MM-dd HH:mm') });
  },

  /** The pages below have to load the balance anew. */
  onKeyBackCall(): boolean {
    VekApiUI.sendEvent('onCashSuccess', {});
    device.windows.close('cash');
    return true;
  },

  finish() {
    page.onKeyBackCall();
    device.windows.close();
  },
});
