import { $, createRows, type ServerRecord, Vek, VekApiUI } from 'core';
import { text } from 'kit';
import { close } from './_opener';

/** What makes a SKU of a style. */
export type Part = 'stylever' | 'color' | 'size';

/** The chosen record of a part, drawn as chips in the element of this id. */
export const chosenOf = (part: Part): ServerRecord | undefined => $(`#${part} .checked`).data('record');

/** Draws the choices of a part, with the first one chosen. Records for which `isTaken` is true can't be chosen. */
export function drawPart(part: Part, records: ServerRecord[], isTaken: (record: ServerRecord) => boolean = () => false): void {
  const chips = createRows(
    '<div class="vek-op ${state}" role="option" tap="${cb:tap}" repeat>${name}</div>',
    records,
    (record) => ({
      name: text(record, `${part}_name`),
      state: isTaken(record) ? 'disabled' : record === records[0] ? 'checked' : '',
      tap: isTaken(record) ? '' : 'chooseChip',
    }),
  );
  $(`#${part}`).empty().append(chips);
}

/** Makes a chip the choice of its part, and answers which part that is. */
export function markChip(chip: HTMLElement): Part {
  $(chip).addClass('checked').siblings().removeClass('checked');
  return chip.parentElement!.id as Part;
}

/** The ids of style, colour, size and version in one. */
export const skuId = (styleId: string, version: ServerRecord): string =>
  styleId + text(chosenOf('color'), 'color_id') + text(chosenOf('size'), 'size_id') + text(version, 'stylever_id');

/** Whether all is there that the choice needs. If not, the pop-up says so and closes. */
export function canChoose(...needed: unknown[]): boolean {
  if (needed.every((value) => (Array.isArray(value) ? value.length : !Vek.isNullOrEmpty(value)))) return true;
  $('.dialog-mask').remove();
  void VekApiUI.showToast('加载商品尺码信息失败', close, 1000);
  return false;
}
