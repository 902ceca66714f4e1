import { $, definePage, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { fill } from '../../_fields';
import { restyleList } from '../../_look';
import { answer, openPopUp } from '../../_opener';

const { params } = device.page;
const { textTitle, textDefault, inputPlaceholder, inputMaxLength, inputVal } = params;
const choices = readChoices(params.textData, params);
const mustSelect = String(params.mustSelect) === '1' && choices.length > 0;

let chosen: Choice | undefined;

/** Asks for one item of a list, or for a text that isn't in it. */
export const page = definePage({
  ready() {
    openPopUp(page.cancel);
    restyleList(params);
    $('.vek-comfirm-title').text(textTitle ?? '');
    $('.closebtn').toggleClass('dn', mustSelect);
    chosen = choices.find((choice) => !Vek.isNullOrEmpty(textDefault) && choice.is(textDefault));
    drawChoices(choices, chosen && [chosen]);
    const box = $<HTMLInputElement>('.ipt').attr({ placeholder: inputPlaceholder, maxlength: inputMaxLength });
    fill(box[0], inputVal ?? '');
  },

  mark() {
    markChoices(chosen ? [chosen] : []);
    $('.surebtn').prop('disabled', mustSelect && !chosen);
  },

  /** Chooses an item and clears the typed text: only one of them can be the answer. */
  choose(choice: Choice) {
    chosen = choice;
    fill($<HTMLInputElement>('.ipt')[0], '');
  },

  type(text: string) {
    if (text.trim()) chosen = undefined;
    page.mark();
  },

  confirm: (): void => page.end(chosen),
  cancel: (): void => page.end(undefined),

  /** Answers and closes. What was typed is part of the answer, even after a cancel. */
  end(choice: Choice | undefined) {
    if (choice || !mustSelect)
      answer({ index: choice?.index ?? -1, value: choice?.item, inputVal: String($('.ipt').val()).trim() });
  },
});
