import { definePage, type ServerRecord } from 'core';
import { buttonOf, buttons, enableCashierBtn } from './_buttons';
import { callContent } from './_content';
import { changeTotal, resetTotal } from './_totals';

/** The cashier's footer. Its buttons are named by the server's function codes. */
export const footer = definePage({
  changeTotal,
  resetTotal,

  onFooterBtnClick(_record: unknown, button: HTMLElement) {
    const name = button.getAttribute('name');
    const isToggle = name === 'fnMakePresent';
    return callContent('onFooterAction', name, isToggle ? button.classList.toggle('active') : '');
  },

  showCashierBtn(hidden?: ServerRecord[] | null, shown?: ServerRecord[] | null) {
    buttons().removeClass('dn active');
    for (const one of hidden ?? []) buttonOf(one).addClass('dn');
    for (const one of shown ?? []) buttonOf(one).removeClass('dn');
  },

  /** The cart says whether the next goods are a gift. */
  pressGiftBtn: (isPressed: boolean) => void buttonOf({ FUNCTION_CODE: 'fnMakePresent' }).toggleClass('active', isPressed),

  enableCashierBtn,
});
