import { $, definePage, type ServerRecord } from 'core';
import { answer, answersAs, close, leave, openPopUp } from '../../_opener';
import { canChoose, chosenOf, drawPart, markChip, skuId } from '../../_sku';

const { style_id, stylever_id, datas } = device.page.params;
const { colors, sizes, isList } = datas ?? {};
answersAs('choose_plan_clothing');

/** The goods that the member's plan has already. */
const taken: ServerRecord[] = (Array.isArray(isList) ? isList : []).filter(
  (one) => String(one.style_id) === String(style_id) && String(one.stylever_id) === String(stylever_id),
);
const isTaken = (size: ServerRecord) =>
  taken.some(
    (one) => String(one.color_id) === String(chosenOf('color')?.color_id) && String(one.size_id) === String(size.size_id),
  );

/** Asks for colour and size of goods for a member's plan. */
export const page = definePage({
  ready() {
    openPopUp();
    if (!canChoose(style_id, stylever_id, colors, sizes)) return;
    drawPart('color', colors);
    drawPart('size', sizes, isTaken);
    page.showButton();
  },

  close,
  leave,

  showButton() {
    $('.btn').prop('disabled', !chosenOf('size'));
  },

  chooseChip(_record: unknown, chip: HTMLElement) {
    if (markChip(chip) === 'color') drawPart('size', sizes, isTaken);
    page.showButton();
  },

  confirm() {
    const [color, size] = [chosenOf('color')!, chosenOf('size')!];
    answer({
      clothing_id: skuId(style_id, { stylever_id }),
      colorName: color.color_name,
      selectSizeName: size.size_name,
      color_id: color.color_id,
      size_id: size.size_id,
    });
  },
});
