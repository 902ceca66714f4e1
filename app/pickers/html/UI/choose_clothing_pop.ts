import { $, bindNumber, definePage, Vek } from 'core';
import { answer, answersAs, close, openPopUp } from '../../_opener';
import { canChoose, chosenOf, drawPart, markChip, skuId } from '../../_sku';

const { params } = device.page;
answersAs('choose_clothing');
const { stylevers, colors, sizes } = params.datas ?? {};
const quantityOf = (value: unknown) => Math.max(1, Vek.getFloatValue(value));

/** Asks for version, colour, size and quantity of a style. */
export const page = definePage({
  ready() {
    openPopUp();
    if (!canChoose(params.style_id, stylevers, colors, sizes)) return;
    drawPart('stylever', stylevers);
    drawPart('color', colors);
    drawPart('size', sizes);
    const [quantity] = $<HTMLInputElement>('.stepper .ipt').val(quantityOf(Vek.getVal(params, 'num', '1')));
    bindNumber(quantity, { decimal: 0 });
    // The quantity can't become 0. An empty field stays empty until a number is typed.
    quantity.addEventListener('input', () => {
      if (quantity.value === '0') quantity.value = '1';
    });
  },

  close,

  /** Marks a choice. The parts below it are drawn anew. */
  chooseChip(_record: unknown, chip: HTMLElement) {
    const part = markChip(chip);
    if (part === 'stylever') drawPart('color', colors);
    if (part !== 'size') drawPart('size', sizes);
  },

  confirm() {
    answer({ clothing_id: skuId(params.style_id, chosenOf('stylever')!), nums: quantityOf($('.stepper .ipt').val()) });
  },
});
