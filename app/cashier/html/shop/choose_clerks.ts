/*
 * Lets the clerk tick the people who share a sale and sends their ids to the window and frame that
 * asked. The ticks live in a set of ids, filled from the page parameters; the rows are drawn from
 * it, and the final choice is read from it.
 */
import { definePage, type ServerRecord, VekApiUI } from 'core';
import { list, type List, text } from 'kit';
import { depot_id } from '../../_sale';

const { clerks = '', preWin, preFrame } = device.page.params;

/**
 * String() lets an array pass as well: [3, 7] becomes '3,7', and then the ids '3' and '7'.
 */
const marked = new Set(String(clerks).split(','));
const idOf = (clerk: ServerRecord) => text(clerk, 'CLERK_ID');
let options: List<ServerRecord>;

/** Which of the store's clerks share a sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    options = list({
      service: 'B73X',
      query: () => ({ depot_id, end: 999 }),
      fields: (clerk) => ({ ticked: marked.has(idOf(clerk)) ? 'checked' : '' }),
      empty: '店铺还没有营业员',
    });
  },

  onClerkTapped(clerk: ServerRecord) {
    // delete answers false if the id was not in the set, so one tap adds it and the next removes
    // it.
    if (!marked.delete(idOf(clerk))) marked.add(idOf(clerk));
    options.update(clerk);
  },

  surePage() {
    // Going through the listed clerks drops marked ids that are not in the list, and puts the rest
    // in list order.
    const chosen = options
      .records()
      .map(idOf)
      .filter((id) => marked.has(id));
    if (!chosen.length) return void VekApiUI.showToast('请至少选择一个营业员');
    VekApiUI.sendEvent('setClerkPerent', { clerks: chosen }, preWin, preFrame);
    device.windows.close();
  },
});
