import { definePage, type ServerRecord } from 'core';
import { buttonOf, buttons, enableCashierBtn } from './_buttons';
import { callContent } from './_content';
import { changeTotal, resetTotal } from './_totals';

/** The cashier's footer. The names of its buttons are the server's function codes. */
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

  /** Called by the cart: whether the goods that are added next are a gift. */
  pressGiftBtn: (isPressed: boolean) => void buttonOf({ FUNCTION_CODE: 'fnMakePresent' }).toggleClass('active', isPressed),

  enableCashierBtn,
});
