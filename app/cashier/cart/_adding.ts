import { $, addPosSku, definePage, getStyleOrClothingByCode, openScanner, VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { fill } from '../_box';
import { isPresale } from '../_mode';
import { depot_id } from '../_sale';
import { bill } from './_bill';
import { floorId, floors } from './_floors';
import { gift, isFree } from './_gift';
import { allLines, type Line, lines } from './_lines';
import { inTurn } from '../_saving';

const box = () => $<HTMLInputElement>('#searchKey')[0];

/** The lines that were shown last, and what was sent since: SKUs that were added, and codes whose request got no answer. */
let shown = { lines: [] as Line[], sent: [] as string[] };
VekApi.on('billShown', () => void (shown = { lines: allLines(), sent: [] }));

/**
 * Finds the line that was added by a code whose request got no answer. Undefined if there are fewer new lines than pieces of
 * these goods were sent. For a style's code every new line counts, because nobody knows which SKU was chosen.
 */
async function findLine(code: string, former: typeof shown): Promise<Line | undefined> {
  const added = allLines().filter(({ id }) => !former.lines.some((one) => one.id === id));
  const meaning = await getStyleOrClothingByCode(code, null, false, () => {});
  const isMeant = (one: string) => meaning?.type !== 0 || [code, meaning.id].includes(one);
  const found = added.filter(({ sku }) => isMeant(sku));
  return found.length < former.sent.filter(isMeant).length ? undefined : found.at(-1);
}

/**
 * Puts a code back into the box, if another piece of the same goods has emptied it. The code is selected, so that the next scan
 * replaces it.
 */
function putBack(code: string): void {
  if (box().value) return;
  fill(box(), code);
  box().select();
}

/** Adds goods to the bill by their code. */
export const adding = definePage({
  scan: () => void openScanner(),

  /** Enter leaves the keyboard open and selects the code, so that the next one replaces it. */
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
    const former = shown;
    const note = (added: unknown, sku: string) => void (added && former.sent.push(sku));
    const line = await inTurn(() => addPosSku('', code, note, '', 1, Number(free), floorId(), depot_id));
    // The box is only emptied if nothing else was typed meanwhile. A code that failed stays, to be corrected or sent again.
    const clear = () => box().value === code && fill(box(), '');
    if (line) {
      clear();
      await bill.doRefresh();
      lines.showLine(text(line, 'BILLSUB_ID'));
    } else if (line === null) {
      // Without an answer the goods may be on the bill all the same. Their code must then not be sent again.
      former.sent.push(code);
      if (free) gift.onSetBillFree(true, true);
      if (!(await bill.doRefresh())) return;
      const found = await findLine(code, former);
      if (!found) return putBack(code);
      clear();
      // If the clerk doesn't see the new line, she adds the goods again.
      lines.showLine(found.id);
      if (!isPresale) gift.onSetBillFree(false);
    } else if (free) {
      gift.onSetBillFree(true, true);
    }
  },
});
