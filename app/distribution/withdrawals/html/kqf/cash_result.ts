import { Dates, definePage, VekApiUI } from 'core';
import { draw, text } from 'kit';

const { withdraw, cash_number } = device.page.params;

/** A withdrawal is on its way. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const account = `${text(withdraw, 'trade_channel')}(${text(withdraw, 'account_number').slice(-4)})`;
    draw('.record', 'record', { cash_number, account, time: Dates.format(new Date(), 'MM-dd HH:mm') });
  },

  /** What lies under this page still shows the money as withdrawable. */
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
