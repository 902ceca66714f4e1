import { $, addPosSku, definePage, openScanner, VekApiUI } from 'core';
import { text } from 'kit';
import { fill } from '../_box';
import { isPresale } from '../_mode';
import { depot_id } from '../_sale';
import { bill } from './_bill';
import { floorId, floors } from './_floors';
import { gift, isFree } from './_gift';
import { lines } from './_lines';
import { inTurn } from '../_saving';

const box = () => $<HTMLInputElement>('#searchKey')[0];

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
    const line = await inTurn(() => addPosSku('', code, null, '', 1, Number(free), floorId(), depot_id));
    // The box keeps a code that failed, to be corrected or sent again, and what was typed meanwhile.
    const isInBox = box().value === code;
    if (line) {
      if (isInBox) fill(box(), '');
      await bill.doRefresh();
      lines.showLine(text(line, 'BILLSUB_ID'));
    } else if (line === null) {
      // Without an answer the goods may be on the bill all the same. So the next scan replaces their code, and is paid.
      if (isInBox) box().select();
      // The success of goods that were scanned meanwhile may have covered this message.
      if (await bill.doRefresh()) void VekApiUI.showToast('没有收到答复，请核对购物车');
    } else if (free) {
      gift.onSetBillFree(true);
    }
  },
});
