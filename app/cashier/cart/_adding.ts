import { $, addPosSku, definePage, openScanner, Vek, VekApiUI } from 'core';
import { bill_id, depot_id } from '../_sale';
import { bill } from './_bill';
import { floorId } from './_later';
import { lines } from './_lines';
import { inTurn } from './_saving';

const box = () => $<HTMLInputElement>('#searchKey')[0];

function fill(code: string): void {
  box().value = code;
  box().dispatchEvent(new Event('input'));
}

let isFree = false;

/** Goods come on the bill by their code. */
export const adding = definePage({
  /** The next goods are given away. */
  onSetBillFree(free: boolean) {
    isFree = free === true;
    $('.ch-free').toggleClass('checked', isFree);
    box().placeholder = isFree ? '赠品的条码或款号' : '商品条码或款号';
  },

  toggleFree: () => adding.onSetBillFree(!isFree),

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
    if (!code) return box().focus();
    fill(code);
    VekApiUI.loader.show();
    const free = isFree;
    adding.onSetBillFree(false);
    const line = await inTurn(() => addPosSku('', code, null, bill_id, 1, Number(free), floorId(), depot_id));
    // A code that failed stays, to be corrected or sent again.
    if (!line) adding.onSetBillFree(free);
    else if (box().value === code) fill('');
    // Without an answer the goods may be on the bill all the same.
    if (line || line === null) await bill.load(false);
    if (line) lines.showLine(Vek.getVal(line, 'BILLSUB_ID', '1'));
  },
});
