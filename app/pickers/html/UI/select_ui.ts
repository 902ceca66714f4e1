import { $, definePage, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { fill, onSubmit } from '../../_fields';
import { answer, openPopUp } from '../../_opener';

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
    chosen = choices.find((choice) => !Vek.isNullOrEmpty(textDefault) && choice.is(textDefault));
    drawChoices(choices, chosen && [chosen]);
    const box = $<HTMLInputElement>('.ipt').attr({ placeholder: inputPlaceholder, maxlength: inputMaxLength });
    fill(box[0], inputVal ?? '');
    onSubmit(page.confirm);
  },

  mark() {
    markChoices(chosen ? [chosen] : []);
    $('.surebtn').prop('disabled', mustSelect && !chosen);
  },

  /** The choice and the text take each other's place. */
  choose(choice: Choice) {
    chosen = choice;
    fill($<HTMLInputElement>('.ipt')[0], '');
  },

  type(text: string) {
    if (text.trim()) chosen = undefined;
    page.mark();
  },

  confirm() {
    answer({ index: chosen?.index ?? -1, value: chosen?.item, inputVal: ($('.ipt').val() as string).trim() });
  },

  leave() {
    if (!mustSelect) answer({ index: -1, inputVal: '' });
  },
});
