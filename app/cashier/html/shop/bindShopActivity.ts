import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, onceInSight, PopUp, rowsOf, save, text } from 'kit';
import { bill_id, readByCode } from '../../_sale';

/** A line of the bill, and the place where its activities are offered. */
type Line = { billsub_id: string; place: JQuery };

/** Has the clerk bind lines to the mall's activities, each with a tap. Answers "1" when she is done. */
const page = definePage({
  ready() {
    PopUp.open(page.cancel);
    page.setSkus(rowsOf(device.page.params.skus));
  },

  setSkus(skus: ServerRecord[]) {
    if (!skus.length) return void draw('.sheet-body', 'empty');
    const list = draw('.sheet-body', 'line', skus);
    // Each row asks for its activities when it comes into view: a long bill would ask for all of them at once.
    const inSight = onceInSight((row) => {
      const billsub_id = text($.data(row, 'record'), 'BILLSUB_ID');
      void page.getShopActivity({ billsub_id, place: $(row).find('.vek-ops') });
    }, list[0]);
    for (const row of list.children()) inSight.observe(row);
  },

  async getShopActivity(line: Line) {
    const { billsub_id, place } = line;
    const found = await readByCode('B9E3', { bill_id, billsub_id }, '获取活动列表失败');
    if (!found) return void draw(place, 'failed', line);
    const options = rowsOf(found).map((row) => ({ billsub_id, value: text(row, 'P0320_ID'), name: text(row, 'ACTION_NAME') }));
    if (options.length) draw(place, 'activity', options);
    else draw(place, 'none');
  },

  /** The tick shows what the server has accepted. */
  async onActivity({ billsub_id, value }: { billsub_id: string; value: string }, option: HTMLElement) {
    if (option.matches('.checked')) return;
    const params = { bill_id, billsub_id, value };
    if (!(await save({ service: 'B9E6', params, failed: '绑定商场活动失败', repeatable: true }))) return;
    $(option).addClass('checked').siblings().removeClass('checked');
  },

  finish: () => VekApiUI.answer('1'),
  cancel: () => VekApiUI.answer('0'),
});
