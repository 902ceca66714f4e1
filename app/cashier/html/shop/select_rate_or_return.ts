import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, PopUp, rowsOf, text } from 'kit';

const { textTitle, textData, textDefault, inputVal, modalOpacity, mustSelect } = device.page.params;
const { valueName = 'value', valueTextName = 'valueText' } = device.page.params;
const rows = rowsOf(textData);

/** The row that was tapped. One that is only marked from the start isn't an answer. */
let chosen: ServerRecord | undefined;

/** Asks for the detail of a reason: one from the list, or a text of the clerk's own. Closing it changes nothing. */
definePage({
  ready() {
    PopUp.open();
    if (typeof textTitle === 'string') $('.sheet-title').text(textTitle);
    if (Vek.getFloatValue(modalOpacity)) $('.dialog-mask').css('background', `rgb(0 0 0 / ${Vek.getFloatValue(modalOpacity)})`);
    draw('.choices', 'choice', rows, (row) => ({
      shown: text(row, valueTextName),
      marked: text(row, valueName) === String(textDefault ?? '') ? 'checked' : '',
    }));
    $('.choice.checked')[0]?.scrollIntoView({ block: 'nearest' });
    $('.ipt').val(inputVal ?? '');
  },

  close: PopUp.close,

  /** The row and the text take each other's place. */
  choose(row: ServerRecord, element: HTMLElement) {
    chosen = row;
    $(element).addClass('checked').siblings().removeClass('checked');
    $('.ipt').val('');
  },

  type(typed: string) {
    if (!typed.trim()) return;
    chosen = undefined;
    $('.choice').removeClass('checked');
  },

  confirm() {
    if (!chosen && String(mustSelect) === '1' && rows.length) return void VekApiUI.showToast('请选择一项');
    PopUp.answer({ index: chosen ? rows.indexOf(chosen) : -1, value: chosen, inputVal: String($('.ipt').val()).trim() });
  },
});
