import { $, definePage, type ServerRecord, Vek } from 'core';
import { callContent } from './_content';
import { changeTotal, resetTotal } from './_totals';

const buttons = () => $('#footer [name]');
const buttonOf = (functionRecord: ServerRecord) =>
  buttons().filter((_, button) => button.getAttribute('name') === Vek.getVal(functionRecord, 'FUNCTION_CODE', '1'));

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

  enableCashierBtn(states: ServerRecord[]) {
    for (const state of states) {
      const isShown = Vek.getVal(state, 'SHOW', '1');
      const button = buttonOf(state).prop('disabled', Vek.getVal(state, 'ENABLE', '1') !== true);
      if (typeof isShown === 'boolean') button.toggleClass('dn', !isShown);
    }
  },
});
