import { $, definePage, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { clear, fill } from '../../_fields';
import { answer, openPopUp } from '../../_popup';

const { params } = device.page;
const { textTitle, textDefault, inputPlaceholder, inputMaxLength, inputVal } = params;
const choices = readChoices(params.textData, params);
const mustSelect = String(params.mustSelect) === '1' && choices.length > 0;

let chosen: Choice | undefined;

/** Asks for one item of a list, or for a text that isn't in it. */
export const page = definePage({
  ready() {
    openPopUp(page.leave);
    $('.vek-comfirm-title').text(textTitle ?? '');
    $('.closebtn').toggleClass('dn', mustSelect);
    drawChoices($('.choices'), choices);
    chosen = choices.find((choice) => !Vek.isNullOrEmpty(textDefault) && choice.is(textDefault));
    const box = $<HTMLInputElement>('.ipt').attr({ placeholder: inputPlaceholder, maxlength: inputMaxLength });
    fill(box[0], inputVal ?? '');
    $('.choices .checked')[0]?.scrollIntoView();
    $('form').on('submit', () => {
      page.confirm();
      return false;
    });
  },

  mark() {
    markChoices($('.choices'), chosen ? [chosen] : []);
    $('.surebtn').prop('disabled', mustSelect && !chosen);
  },

  /** The choice and the text take each other's place. */
  choose(_record: unknown, row: HTMLElement) {
    chosen = choices[$(row).index()];
    fill($<HTMLInputElement>('.ipt')[0], '');
  },

  type(text: string) {
    if (text.trim()) chosen = undefined;
    page.mark();
  },

  clear,

  confirm() {
    answer({ index: chosen?.index ?? -1, value: chosen?.item, inputVal: ($('.ipt').val() as string).trim() });
  },

  leave() {
    if (!mustSelect) answer({ index: -1, inputVal: '' });
  },
});
