import { $, bindNumber, definePage, readNumber, Vek, VekApiUI, type NumberRule } from 'core';
import { fill, onSubmit } from '../../_fields';
import { pixels } from '../../_look';
import { answer, answersAs, openPopUp } from '../../_opener';

const { params, frame: frameName } = device.page;
const { textTitle, textDefault, textHolder, inputType, range_start, range_end, focus } = params;
answersAs('dialog-input-callback');
const rows = Vek.getFloatValue(params.rows, 0);
const isNumber = inputType === 'number';
const isRange = isNumber && rows <= 1 && String(params.range) === '1';
const rule: NumberRule = { ...params, default: textDefault };

type Field = HTMLInputElement | HTMLTextAreaElement;

function createField(text: unknown): Field {
  const line = $($('#field').html()).appendTo('.fields');
  if (rows > 1) line.find('.ipt').replaceWith($('<textarea class="ipt">').attr('rows', rows));
  const [field] = line.find<HTMLInputElement>('.ipt');
  if (inputType === 'password' && rows <= 1) field.type = 'password';
  if (isNumber) bindNumber(field, rule);
  else if (params.inputMode) field.inputMode = params.inputMode;
  // The empty function leaves Enter to the form, which it confirms.
  VekApiUI.bindInput(field, { onkeyup() {} });
  fill(field, ['string', 'number'].includes(typeof text) ? String(text) : '');
  return field;
}

let fields: Field[] = [];

/** Asks for a text, for a number or for a range of numbers. */
export const page = definePage({
  ready() {
    openPopUp(page.cancel);
    $('.vek-comfirm-title')
      .text(textTitle ?? '')
      .css('fontSize', pixels(params.textSize));
    fields = (isRange ? [range_start, range_end] : [textDefault]).map(createField);
    fields[0].placeholder = textHolder ?? '';
    onSubmit(page.confirm);
    if (!['false', '0', ''].includes(String(focus))) page.edit(fields[0]);
  },

  /** Puts the cursor into a field. A number or a password is selected, to be replaced; a text is continued at its end. */
  edit(field: Field) {
    VekApiUI.focusInput(field);
    if (isNumber || inputType === 'password') field.select();
    else field.setSelectionRange(field.value.length, field.value.length);
  },

  confirm(): void {
    const values: string[] = [];
    for (const field of fields) {
      const { value, fault } = isNumber ? readNumber(field.value, rule) : { value: field.value };
      if (fault) {
        void VekApiUI.showToast(fault, 1000);
        if (!Vek.isNumber(value)) fill(field, '');
        return page.edit(field);
      }
      values.push(value);
    }
    const [start, end] = values;
    const confirmed = { index: 1, frameName, value: isRange ? { start, end } : start };
    if (String(params.isClose) !== '0') return answer(confirmed);
    // The opener checks the value and closes the dialog. Until it does so the value can be typed again.
    VekApiUI.answer(confirmed);
    page.edit(fields[0]);
  },

  cancel() {
    answer({ index: -1, frameName });
  },
});
