import { $, addPosSku, definePage, getStyleOrClothingByCode, openScanner, VekApiUI } from 'core';
import { text } from 'kit';
import { fill } from '../_box';
import { isPresale } from '../_mode';
import { depot_id } from '../_sale';
import { bill } from './_bill';
import { floorId, floors } from './_floors';
import { gift, isFree } from './_gift';
import { allLines, type Line, lines, totals } from './_lines';
import { inTurn } from '../_saving';

const box = () => $<HTMLInputElement>('#searchKey')[0];

/** Whether there are more pieces of what a code means than before. Of a style nobody knows which SKU was chosen. */
async function hasMore(code: string, before: Line[]): Promise<boolean> {
  const meaning = await getStyleOrClothingByCode(code, null, false, () => {});
  const isMeant = ({ sku }: Line) => meaning?.type !== 0 || sku === (meaning.id || code);
  return totals(allLines().filter(isMeant)).pieces > totals(before.filter(isMeant)).pieces;
}

/** Goods come on the bill by their code. */
export const adding = definePage({
  scan: () => void openScanner(),

  /** Enter leaves the keyboard up: the code that is typed next takes the place of this one. */
  onCodeKey(key: number, code: string) {
    if (key !== 13) return;
    void adding.doSearch(code);
    box().select();
  },

  /** Adds the goods that a code means: one that was scanned, or else the one in the box. */
  async doSearch(key?: string) {
    const code = (key || box().value).trim().toUpperCase();
    if (!code) return;
    fill(box(), code);
    if (!floors.isFloorChosen()) return;
    VekApiUI.loader.show();
    const free = isFree;
    if (!isPresale) gift.onSetBillFree(false);
    const before = allLines().map((one) => ({ ...one }));
    const line = await inTurn(() => addPosSku('', code, null, '', 1, Number(free), floorId(), depot_id));
    // What was typed meanwhile stays. So does a code that failed, to be corrected or sent again.
    const clear = () => box().value === code && fill(box(), '');
    if (line) {
      clear();
      await bill.doRefresh();
      lines.showLine(text(line, 'BILLSUB_ID'));
    } else if (line === null) {
      // Without an answer the goods may be on the bill all the same, and their code must not be sent again then.
      if (free) gift.onSetBillFree(true, true);
      await bill.doRefresh();
      // A colleague may have added others meanwhile.
      if (!(await hasMore(code, before))) return;
      clear();
      if (!isPresale) gift.onSetBillFree(false);
    } else if (free) {
      gift.onSetBillFree(true, true);
    }
  },
});
