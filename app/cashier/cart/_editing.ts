import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { number, text } from 'kit';
import { isPresale } from '../_mode';
import { passes } from '../_checks';
import { change, ofBill, read, readLines } from '../_sale';
import { bill } from './_bill';
import { askNumber, askRate, askRemark } from './_inputDialogs';
import { type Line, lines } from './_lines';
import { inTurn, save } from '../_saving';
import { canPrice, settings } from './_settings';

/** What can be changed in a line, and the server's number for it. */
const kinds = { BILLSUB_NUMS: 1, BILLSUB_RATE: 2, BILLSUB_SPRICE: 3, BILLSUB_REMARK: 4 };

const edit = (
  line: Line,
  name: keyof typeof kinds,
  value: string | number,
  failure = '修改失败',
): [name: string, fields: object, failed: string] => [
  'UpdateRetailsubTmp',
  { ...ofBill(), bill_type: read('BILL_TYPE'), billsub_id: line.id, op_type: kinds[name], name, value },
  failure,
];

/** Lines can be deleted from normal sales, from sales to the staff and from those of this app. */
const canDelete = () => ['0', '7', '18'].includes(read('BILL_TYPE'));

export const editing = definePage({
  /** Adds or removes one piece. Below 0, pieces are taken back from the customer. */
  onStyleNumChange(line: Line, button: HTMLElement) {
    const by = Number(button.dataset.by);
    const next = Vek.getFloatValue(line.quantity + by) || by;
    // The clerk may have meant to remove the goods from the bill. The button for that is among the line's details.
    if (line.quantity > 0 && next < 0) line.isOpen = true;
    return editing.updateNum(line, next);
  },

  async editSkuNum(line: Line) {
    if (settings.typedQuantity !== '1') return;
    const quantity = line.isReturn ? line.quantity : await askNumber('数量', line.quantity, { decimal: 2, decimal_type: '0' });
    if (quantity !== undefined) await editing.updateNum(line, quantity);
  },

  /** Shows the quantity at once. Of several quick taps only the last needs to reach the server. */
  updateNum(line: Line, quantity: number) {
    if (line.isReturn) return VekApiUI.showToast('退货数量不允许修改');
    line.quantity = quantity;
    lines.redraw(line);
    return inTurn(async () => {
      if (line.quantity !== quantity || !(await editing.isQuantityKnown(line))) return;
      if ((await change(...edit(line, 'BILLSUB_NUMS', quantity, '更新数量失败'))).success) {
        line.savedQuantity = quantity;
      } else {
        line.quantity = line.savedQuantity;
        lines.redraw(line);
      }
    });
  },

  /**
   * Whether the bill still has the quantity that this line saved last. If a colleague or a request without an answer has changed
   * it, or if it can't be read, the clerk starts again from what is then shown.
   */
  async isQuantityKnown(line: Line): Promise<boolean> {
    const records = await readLines();
    const isRead = typeof records !== 'string';
    const record = isRead && records.find((one) => text(one, 'BILLSUB_ID') === line.id);
    const quantity = record ? number(record, 'BILLSUB_NUMS') : line.savedQuantity;
    if (isRead && quantity === line.savedQuantity) return true;
    line.quantity = line.savedQuantity = quantity;
    lines.redraw(line);
    return passes(isRead ? `数量已变为${quantity}，请核对` : records);
  },

  /** The price follows the discount, and the other way round. Both are rounded down, in the customer's favour. */
  async editRateOrPrice(line: Line, button: HTMLElement) {
    if (!canPrice()) return;
    const isRate = button.matches('.billsub_rate');
    const value = await (isRate
      ? askRate('折扣', line.rate)
      : askNumber('结算价', line.price, { max: line.tagPrice, decimal: settings.decimals || 2, decimal_type: '1' }));
    if (value === undefined) return;
    VekApiUI.loader.show();
    const { success, data } = await save(...edit(line, isRate ? 'BILLSUB_RATE' : 'BILLSUB_SPRICE', value));
    if (!success) return;
    const record = VekApi.getJson(data);
    const price = text(record, 'BILLSUB_SPRICE');
    // An answer without a price doesn't say that the goods cost nothing.
    if (!price) return void (await bill.doRefresh());
    line.rate = number(record, 'BILLSUB_RATE', 6);
    line.price = Number(price);
    lines.redraw(line);
    // The new price may mean that the bill needs a reason, which its header tells.
    if (isPresale) await bill.doRefresh();
  },

  async editRemark(line: Line) {
    const remark = await askRemark('备注', line, (typed) => save(...edit(line, 'BILLSUB_REMARK', typed)));
    if (remark === undefined) return;
    line.remark = remark;
    lines.redraw(line);
  },

  async onDeleteStyleItem(line: Line) {
    if (canDelete()) await editing.deleteSkuItem(line.id);
    else void VekApiUI.showToast('只有正常零售（0）、内购（7）、手机收银（18）类型单据，才允许删除商品明细');
  },

  async deleteSkuItem(billsub_id: string) {
    VekApiUI.loader.show();
    const { success, msg, data } = await save('CheckOutDeleteSub', { ...ofBill(), billsub_id }, '删除商品失败');
    if (!success) return;
    if (Number(data) === 1) await bill.doRefresh();
    else void VekApiUI.showToast(msg || '删除商品失败');
  },
});
