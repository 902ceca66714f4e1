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

/** The bill as the screen has last shown it, and what was sent since: SKUs that are on it now, and codes without an answer. */
let shown = { lines: [] as Line[], sent: [] as string[] };
VekApi.on('billShown', () => void (shown = { lines: allLines(), sent: [] }));

/**
 * The line of a code without an answer, if there is a new one for each piece that was sent of the same goods. Of a style
 * nobody knows which SKU was chosen.
 */
async function findLine(code: string, former: typeof shown): Promise<Line | undefined> {
  const added = allLines().filter(({ id }) => !former.lines.some((one) => one.id === id));
  const meaning = await getStyleOrClothingByCode(code, null, false, () => {});
  const isMeant = (one: string) => meaning?.type !== 0 || [code, meaning.id].includes(one);
  const found = added.filter(({ sku }) => isMeant(sku));
  return found.length < former.sent.filter(isMeant).length ? undefined : found.at(-1);
}

/** The same code, scanned twice, may have left the box with its first piece. What a scanner types next takes its place. */
function putBack(code: string): void {
  if (box().value) return;
  fill(box(), code);
  box().select();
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
    const former = shown;
    const note = (added: unknown, sku: string) => void (added && former.sent.push(sku));
    const line = await inTurn(() => addPosSku('', code, note, '', 1, Number(free), floorId(), depot_id));
    // What was typed meanwhile stays. So does a code that failed, to be corrected or sent again.
    const clear = () => box().value === code && fill(box(), '');
    if (line) {
      clear();
      await bill.doRefresh();
      lines.showLine(text(line, 'BILLSUB_ID'));
    } else if (line === null) {
      // Without an answer the goods may be on the bill all the same, and their code must not be sent again then.
      former.sent.push(code);
      if (free) gift.onSetBillFree(true, true);
      if (!(await bill.doRefresh())) return;
      const found = await findLine(code, former);
      if (!found) return putBack(code);
      clear();
      // Who doesn't see them would add them again.
      lines.showLine(found.id);
      if (!isPresale) gift.onSetBillFree(false);
    } else if (free) {
      gift.onSetBillFree(true, true);
    }
  },
});
