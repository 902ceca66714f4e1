import { $, definePage, getTemplateHtml, Vek } from 'core';
import { drawChoices, markChoices, readChoices, type Choice } from '../../_choices';
import { fill } from '../../_fields';
import { restyleList } from '../../_look';
import { answer, openPopUp } from '../../_opener';

const { params } = device.page;
const { textTitle, textHint, calcelText, sureText, showInput } = params;
const isMulti = String(params.multi) === '1';
const mustSelect = String(params.mustSelect) === '1';
/** From this many choices on, the dialog has a search box. */
const many = 16;

/** A group of choices: its chip, and the list that it shows. */
const groups = (Array.isArray(params.textDatas) ? params.textDatas : []).map((group) => {
  const items = Array.isArray(group) ? group : Vek.getVal(group, 'ITEMS', '1');
  // A group may name the fields for its chip itself.
  const read = (own: string, otherwise: string) =>
    String(
      [Vek.getVal(group, own, '1'), params[own], otherwise]
        .map((name) => Vek.getVal(group, name, '1'))
        .find((value) => !Vek.isNullOrEmpty(value)) ?? '',
    );
  const isChecked = ['1', 'true'].includes(String(Vek.getVal(group, 'checked', '1')));
  return { items, text: read('valueTextName', 'ITEM_TEXT'), value: read('valueName', 'ITEM_VALUE'), isChecked };
});

let group = groups.find(({ isChecked }) => isChecked) ?? groups[0];
let choices: Choice[] = [];
let chosen: Choice[] = [];

/** Asks for one item of a list, or for several. */
export const page = definePage({
  ready() {
    openPopUp(page.cancel);
    // A list is never shown without a backdrop.
    restyleList({ ...params, modalOpacity: Number(params.modalOpacity) || undefined });
    $('.vek-comfirm-title').text(textTitle ?? '');
    $('.hint')
      .text(textHint ?? '')
      .toggleClass('dn', !textHint);
    $('.vekbtns').toggleClass('dn', !isMulti);
    $('.cancelbtn').text(calcelText || '取消');
    $('.surebtn').text(sureText || '确定');
    $('.groups')
      .toggleClass('dn', groups.length < 2)
      .html(getTemplateHtml('<div class="vek-op" tap="chooseGroup">${text}</div>', groups));
    page.draw();
  },

  /** Shows the list, or the list of the chosen group. */
  draw() {
    choices = readChoices(group ? group.items : params.textData, params);
    chosen = choices.filter((choice) => choice.is(params.textDefault));
    $('.groups').children().removeClass('checked').eq(groups.indexOf(group)).addClass('checked');
    if (choices.length >= many || showInput === true) $('.input-con').removeClass('dn');
    // Where a choice has to be made, the dialog can't be closed without one.
    $('.closebtn, .cancelbtn').toggleClass('dn', mustSelect && choices.length > 0);
    page.doSearch('');
    page.showChosen();
  },

  chooseGroup(_record: unknown, chip: HTMLElement) {
    group = groups[$(chip).index()];
    fill($<HTMLInputElement>('.ipt')[0], '');
    page.draw();
  },

  /** Shows the choices that contain the typed text. */
  doSearch(text: string) {
    // The dialog keeps its height while the list in it gets shorter.
    const [dialog] = $('.dialog');
    if (text) dialog.style.height ||= `${dialog.offsetHeight}px`;
    const word = text.trim();
    const found = choices.filter((choice) => `${choice.text}|${choice.value}`.includes(word));
    drawChoices(found, chosen, () => ({ tick: isMulti }));
    if (word) $('.choices').scrollTop(0);
  },

  choose(choice: Choice) {
    if (!isMulti) return page.answer(choice.index, choice.item);
    chosen = chosen.includes(choice) ? chosen.filter((one) => one !== choice) : [...chosen, choice];
    markChoices(chosen);
    page.showChosen();
  },

  showChosen() {
    $('.surebtn').prop('disabled', choices.length > 0 && !chosen.length);
  },

  confirm() {
    page.answer(
      1,
      choices.filter((choice) => chosen.includes(choice)).map(({ item }) => item),
    );
  },

  answer(index: number, value: unknown) {
    answer({ index, value, ...(group && { choose_type: group.value }) });
  },

  cancel() {
    if (!mustSelect || !choices.length) answer({ index: -1 });
  },
});
