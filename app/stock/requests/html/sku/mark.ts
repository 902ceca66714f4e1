/*
 * Runs a sheet with one quantity field for each size of a single style, and sends all sizes
 * together when the clerk confirms. `ready` binds the fields' checks before `load` draws any rows.
 * `load` also sets `isMarked`, which `onSure` needs later to tell a useless entry from one that
 * clears earlier marks.
 */
import { $, addDemandReturn, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, number, oneAtATime, PopUp, text } from 'kit';
import { bindQuantities, digits } from '../../../shared/quantities';
import { askMarked, skuIdOf } from '../../_marked';
import { ownStore } from '../../_user';

const { stycolver_id } = device.page.params;
const op_type = text(device.page.params, 'op_type');
const isReturn = op_type === '2';
const kind = isReturn ? '退货' : '补货';
/** Whether the style is on the list of marked goods already. */
let isMarked = false;

/** Marks how many pieces of each size the store wants, or gives back. All marked goods become one request later. */
export const page = definePage({
  ready() {
    PopUp.open();
    $('.sheet-title').text(`批量${kind}`);
    bindQuantities('.sizes', {
      typing: digits,
      // This only checks a quantity. Nothing is sent before the clerk has filled in all sizes.
      async save(quantity, _field, size) {
        // Only a return is limited by what the store holds: with 3 pieces held, 4 is refused with
        // a toast, while a replenishment of 4 passes.
        const held = number(size, 'mq_stock');
        const isPossible = !isReturn || quantity <= held;
        if (!isPossible) void VekApiUI.showToast(`本店只有 ${held} 件`);
        return isPossible;
      },
    });
    void page.load();
  },

  async load() {
    const place = $('.sizes').empty().addClass('loading');
    const found = await askMarked({ department_id: ownStore(), op_type, stycolver_id });
    place.removeClass('loading');
    // Only a failure has a `success` property here, so its mere presence tells the two results
    // apart. The block gets `page.load` to try again.
    if ('success' in found) return void failureBlock('nodata failed', found, page.load).appendTo(place);
    if (!found.stocks.length) return void $('<div class="nodata">').text('暂无尺码').appendTo(place);
    isMarked = found.wanted.some((one) => number(one, 'REQ_NUM') > 0);
    draw('.sizes', 'size', found.stocks, (size) => ({
      free: number(size, 'kp_stock'),
      held: number(size, 'mq_stock'),
      marked: number(
        found.wanted.find((one) => skuIdOf(one) === skuIdOf(size)),
        'REQ_NUM',
      ),
    }));
    $('.btns').removeClass('dn');
  },

  onSure: oneAtATime(async () => {
    // All sizes are sent, also those at 0, and an empty field counts as 0.
    const rows = $('.quantity')
      .toArray()
      .map((field) => {
        const size: ServerRecord = $(field).closest('.row').data('record');
        return { clothing_id: skuIdOf(size), num: Number((field as HTMLInputElement).value) || 0 };
      });
    const isWanted = rows.some(({ num }) => num > 0);
    // All zeros are refused only if nothing was marked before. Otherwise the zeros are what takes
    // the goods off the list.
    if (!isWanted && !isMarked) return void VekApiUI.showToast('请输入数量');
    await addDemandReturn(rows, op_type, (isSaved, msg) => {
      void VekApiUI.showToast(isSaved ? `已${isWanted ? '加入' : '移出'}批量${kind}` : msg!);
      if (isSaved) PopUp.answer(true);
    });
  }),

  close: PopUp.close,
  leave: PopUp.leave,
});
