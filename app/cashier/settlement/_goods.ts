/*
 * Draws the bill's lines with their totals and opens the page with their details. The lines read
 * here are also noted in the shared `payinfo`, which the handover later passes to its search for
 * changes before payment. A presale shows only the number of pieces.
 */
import { $, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { draw, figure, latest, number } from 'kit';
import { isPresale, mode } from '../_mode';
import { bill_id, depot_id, readLines } from '../_sale';
import { goodsOf } from '../_seenBill';
import { lineFields } from './_lineFields';
import { payinfo } from './_split';

/**
 * Rounds after each addition, so that binary errors don't pile up over many lines.
 */
const total = (lines: ServerRecord[], field: string) =>
  lines.reduce((sum, line) => Vek.getFloatValue(sum + number(line, field)), 0);

const readLatest = latest(readLines);

export const goods = definePage({
  async setSkuInfo() {
    const lines = await readLatest();
    if (!lines) return;
    const list = $('.goods .list').removeClass('loading').empty();
    if (typeof lines === 'string') return void draw(list, 'unread', { reason: lines }, () => ({ tap: 'setSkuInfo' }));
    payinfo.goods = goodsOf(lines);
    draw(list, 'line', lines, lineFields);
    const [pieces, tagged, settled] = ['BILLSUB_NUMS', 'XSUM', 'SSUM'].map((field) => total(lines, field));
    $('.pieces').text(`${pieces}件`);
    if (isPresale) return;
    $('.goods').attr('havemore', Number(lines.length > 1));
    // Settled over tagged price: 80 on 100 gives 0.8. A tagged total of 0 shows a dash instead of
    // a division by zero.
    const rate = tagged ? Vek.getFloatValue(settled / tagged, 3) : '-';
    draw('.goods .card-foot', 'total', { pieces, tagged: figure(tagged), rate, settled: figure(settled) });
  },

  toggleGoods() {
    $('.goods').attr('showall', (_, shown) => (shown === '1' ? 0 : 1));
  },

  onStyleListClick() {
    VekApiUI.openWindow('base', 'shop-account-details', {
      title: '商品明细',
      content: `${mode.folder}/shop_account_details`,
      bill_id,
      department_id: depot_id,
    });
  },
});
