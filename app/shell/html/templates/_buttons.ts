import { $, type ServerRecord, Vek } from 'core';

/** The buttons in the footer of a cart. Their names are the server's function codes. */
export const buttons = () => $('#footer [name]');

export const buttonOf = (functionRecord: ServerRecord) =>
  buttons().filter((_, button) => button.getAttribute('name') === Vek.getVal(functionRecord, 'FUNCTION_CODE', '1'));

export function enableCashierBtn(states: ServerRecord[]): void {
  for (const state of states) {
    const isShown = Vek.getVal(state, 'SHOW', '1');
    const button = buttonOf(state).prop('disabled', Vek.getVal(state, 'ENABLE', '1') !== true);
    if (typeof isShown === 'boolean') button.toggleClass('dn', !isShown);
  }
}
