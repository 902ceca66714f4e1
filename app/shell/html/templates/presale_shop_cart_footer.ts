/*
 * Forwards taps on the footer to the content page. `footerAction` turns both arguments into
 * strings, so `fnCheckout` goes out with an empty string as its value.
 */
import { $, definePage } from 'core';
import { enableCashierBtn } from './_buttons';
import { callContent } from './_content';
import { changeTotal, resetTotal } from './_totals';

export const footer = definePage({
  changeTotal,
  resetTotal,
  enableCashierBtn,
  // Anything but a literal true hides it.
  showSetBillRateBtn: (isShown: boolean) => void $('.foot-rate').toggleClass('dn', isShown !== true),
  onSetBillRateClick: () => callContent('onSetBillRateClick'),
  onSetBillRemarkClick: () => callContent('onSetBillRemarkClick'),
  onCheckoutTap: () => footer.footerAction('fnCheckout'),
  footerAction: (action: string, value: unknown = '') => callContent('onFooterAction', String(action), String(value)),
});
