import { $, definePage, VekApi } from 'core';
import { text } from 'kit';
import { isPresale } from '../_mode';
import { depot_id } from '../_sale';
import { gift, isFree } from './_gift';
import { allLines, callWindow } from './_lines';
import { canDiscount, canGive } from './_settings';

/** Buttons that the store has switched off. */
let closed: string[] = [];
let isBillRead = false;

export const footer = definePage({
  async readButtons() {
    if (isPresale) return;
    const store = depot_id;
    const { hidden } = await VekApi.Pos.getCashier({ department_id: store, type: '0' });
    if (store === depot_id) closed = hidden.map((button) => text(button, 'FUNCTION_CODE'));
  },

  /** Shows the buttons that make sense for the bill. A bill that could not be read shows no lines, but may have some. */
  showButtons(isRead = isBillRead) {
    isBillRead = isRead;
    const hasLines = allLines().length > 0;
    const buttons: [code: string, isOffered: boolean, isEnabled: boolean][] = [
      ['fnGiveDiscount', canDiscount(), hasLines],
      ['fnMakePresent', canGive(), true],
      ['fnSetEmpty', true, hasLines],
      ['fnKeepRetail', true, hasLines],
      ['fnGetRetail', true, isRead && !hasLines],
    ];
    // A presale needs none of these buttons, but one edition gives it the sale's footer.
    const hidden = [...closed, ...buttons.filter(([, isOffered]) => isPresale || !isOffered).map(([code]) => code)];
    buttons.push(['fnCheckout', true, hasLines], ['remark', true, isRead]);
    callWindow(
      'showCashierBtn',
      hidden.map((FUNCTION_CODE) => ({ FUNCTION_CODE })),
      [],
    );
    callWindow(
      'enableCashierBtn',
      buttons.map(([FUNCTION_CODE, , ENABLE]) => ({ FUNCTION_CODE, ENABLE })),
    );
    if (isPresale) callWindow('showSetBillRateBtn', isRead && canDiscount());

    // The switch beside the code box takes the place of a gift button that the footer doesn't show.
    $('.ch-free').toggleClass('dn', !canGive() || !hidden.includes('fnMakePresent'));
    gift.onSetBillFree(canGive() && isFree);
  },
});
