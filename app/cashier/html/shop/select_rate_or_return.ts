import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, PopUp, rowsOf, text } from 'kit';

const { textTitle, textData, textDefault, inputVal, modalOpacity, mustSelect } = device.page.params;
const { valueName = 'value', valueTextName = 'valueText' } = device.page.params;
const rows = rowsOf(textData);

/** The row that the clerk has tapped. A row that was merely marked from the start is no answer. */
let chosen: ServerRecord | undefined;

/** Asks for the detail of a reason: one from the list, or a text of the clerk's own. Closing the pop-up changes nothing. */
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

  /** Marks a row and clears the typed text: only one of them can be the answer. */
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
