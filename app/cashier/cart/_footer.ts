import { $, definePage, type ServerRecord, Vek, VekApi } from 'core';
import { isPresale } from '../_mode';
import { depot_id } from '../_sale';
import { hiddenButtons } from './_later';
import { allLines, callWindow } from './_lines';
import { canDiscount, canGive } from './_settings';

const hasSaleFooter = device.page.params.footer_name === 'shop_cart_footer';

/** Buttons that the store has switched off. */
let closed: string[] = [];

export const footer = definePage({
  async readButtons() {
    if (!hasSaleFooter || isPresale) return;
    const { hidden } = await VekApi.Pos.getCashier({ department_id: depot_id, type: '0' });
    closed = hidden.map((button: ServerRecord) => Vek.getVal(button, 'FUNCTION_CODE', '1'));
  },

  /** The buttons that make sense for the bill. None of them stays pressed. */
  showButtons() {
    const hasLines = allLines().length > 0;
    $('.ch-free').toggleClass('dn', hasSaleFooter || !canGive());
    if (!hasSaleFooter) return callWindow('showSetBillRateBtn', hasLines && canDiscount());
    const hidden = [...closed, ...hiddenButtons];
    if (!canDiscount()) hidden.push('fnGiveDiscount');
    if (!canGive()) hidden.push('fnMakePresent');
    callWindow('showCashierBtn', hidden.map((FUNCTION_CODE) => ({ FUNCTION_CODE })), []);
    callWindow('enableCashierBtn', ['fnCheckout', 'fnGiveDiscount', 'fnSetEmpty'].map((FUNCTION_CODE) => ({ FUNCTION_CODE, ENABLE: hasLines })));
  },
});
