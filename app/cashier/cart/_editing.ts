import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { change, read } from '../_sale';
import { askNumber, askRate, askRemark } from './_ask';
import { bill } from './_bill';
import { type Line, lines } from './_lines';
import { inTurn, save } from './_saving';
import { canPrice, settings } from './_settings';

/** What can be changed in a line, and the server's number for it. */
const kinds = { BILLSUB_NUMS: 1, BILLSUB_RATE: 2, BILLSUB_SPRICE: 3, BILLSUB_REMARK: 4 };

const edit = (line: Line, name: keyof typeof kinds, value: string | number): Parameters<typeof change> =>
  ['UpdateRetailsubTmp', { bill_type: read('BILL_TYPE'), billsub_id: line.id, op_type: kinds[name], name, value }, '修改失败'];

/** Normal sales, sales to the staff, and those of this app. */
const canDelete = () => ['0', '7', '18'].includes(read('BILL_TYPE'));

export const editing = definePage({
  onLess: (line: Line) => editing.step(line, -1),
  onMore: (line: Line) => editing.step(line, 1),

  /** One piece more or less. Beyond none, pieces are taken back from the customer. */
  async step(line: Line, by: 1 | -1) {
    const next = Vek.getFloatValue(line.quantity + by) || by;
    const isLast = line.quantity > 0 && next < 0 && !line.isReturn;
    if (!isLast || !canDelete()) return editing.setQuantity(line, next);
    const isUnwanted = await VekApiUI.confirmPop({
      title: '减到0件了',
      showHead: true,
      showClosebtn: true,
      closeBtnEvent: false,
      msg: '顾客不买了：删除商品\n顾客拿来退：记为退货',
      cancelText: '记为退货',
      sureText: '删除商品',
    });
    if (isUnwanted) await editing.onDeleteStyleItem(line);
    else if (isUnwanted === false) await editing.setQuantity(line, next);
  },

  async editSkuNum(line: Line) {
    if (settings.typedQuantity !== '1') return;
    const quantity = line.isReturn ? line.quantity : await askNumber('数量', line.quantity, { decimal: 2, decimal_type: '0' });
    if (quantity !== undefined) await editing.setQuantity(line, quantity);
  },

  /** Shows the quantity at once. Of several quick taps only the last needs to reach the server. */
  setQuantity(line: Line, quantity: number) {
    if (line.isReturn) return VekApiUI.showToast('退货数量不允许修改');
    line.quantity = quantity;
    lines.redraw(line);
    return inTurn(async () => {
      if (line.quantity !== quantity) return;
      if ((await change(...edit(line, 'BILLSUB_NUMS', quantity))).success) {
        line.savedQuantity = quantity;
      } else {
        line.quantity = line.savedQuantity;
        lines.redraw(line);
      }
    });
  },

  async editRate(line: Line) {
    if (canPrice()) await editing.setPrice(line, 'BILLSUB_RATE', await askRate('折扣', line.rate));
  },

  async editSum(line: Line) {
    if (!canPrice()) return;
    // Rounded down, for the customer.
    const rule = { max: line.tagPrice, decimal: settings.decimals || 2, decimal_type: '1' };
    await editing.setPrice(line, 'BILLSUB_SPRICE', await askNumber('结算价', line.price, rule));
  },

  /** The price follows the discount, and the other way round. */
  async setPrice(line: Line, name: 'BILLSUB_RATE' | 'BILLSUB_SPRICE', value?: number) {
    if (value === undefined) return;
    VekApiUI.loader.show();
    const { success, data } = await save(...edit(line, name, value));
    if (!success) return;
    const record = VekApi.getJson(data);
    line.rate = Vek.getFloatValue(Vek.getVal(record, 'BILLSUB_RATE', '1'), 6);
    line.price = Number(Vek.getVal(record, 'BILLSUB_SPRICE', '1'));
    lines.redraw(line);
  },

  async editRemark(line: Line) {
    const remark = await askRemark('备注', line.remark);
    if (remark === undefined) return;
    VekApiUI.loader.show();
    if (!(await save(...edit(line, 'BILLSUB_REMARK', remark))).success) return;
    line.remark = remark;
    lines.redraw(line);
  },

  async onDeleteStyleItem(line: Line) {
    if (!canDelete()) {
      return VekApiUI.showToast('只有正常零售（0）、内购（7）、手机收银（18）类型单据，才允许删除商品明细');
    }
    VekApiUI.loader.show();
    const { success, data } = await save('CheckOutDeleteSub', { billsub_id: line.id }, '删除商品失败');
    if (success && Number(data) !== 1) void VekApiUI.showToast('删除商品失败');
    if (success) await bill.load(false);
  },
});
