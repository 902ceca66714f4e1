import { definePage, type RequestResult, Vek, VekApi, VekApiUI } from 'core';
import { number } from 'kit';
import { byList, noSets, type Objection } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, billTime, callCheckout, depot_id, takesBack } from '../_sale';

export const countSkus = (): Promise<RequestResult> => callCheckout('CheckRetailSubTmpSkuNumsService', { bill_id });

/** The server's checks of the bill before it goes to the checkout. */
export const checks = definePage({
  async CheckOutStock(): Objection {
    const { success, msg } = await VekApi.Pos.checkOutStockJava(bill_id, null, depot_id);
    return success ? undefined : msg;
  },

  /** Some goods are only given away together with others, and can't be sold alone. */
  async checkStyleFree(): Objection {
    const { success, msg, data } = await callCheckout('CheckRetailSubTmpForFreeService', { bill_id, op_scene: '1' });
    if (!success) return msg || '检查收银时赠送款式是否允许单独录入销售失败';
    return Vek.getVal(Vek.getJson(data), 'data') === false ? '赠送款式不允许单独录入销售！' : undefined;
  },

  /** A presale's sets are checked at the checkout. */
  checkStyleAllot: async (): Objection => (isPresale ? undefined : noSets()),

  /** The goods can't come back before the day on which they were sold. */
  async checkReturnBillSetdate(): Objection {
    if (!takesBack()) return undefined;
    const { success, msg } = await callCheckout('CheckReturnGreaterSetdate', { bill_id, bill_date: billTime() });
    return success ? undefined : msg || '检查退换货时间是否在原单销售日期之前失败';
  },

  checkOutCheck: (): Objection => byList(mode.checktypes.cart, '检查在销售日期内是否存在盘点单失败'),

  /** Many pieces of one SKU may be a slip of the finger, so the clerk is asked. True when she goes on. */
  async checkBillSkuNum(counted = countSkus()): Promise<boolean> {
    const { success, msg, data } = await counted;
    if (!success) {
      void VekApiUI.showToast(msg || '检查零售单单个SKU的数量是否超出限制失败');
      return false;
    }
    const [count, most] = [number(data, 'SkuCount'), number(data, 'Pars5105')];
    if (!count) return true;
    const question = `当前零售单有${count}个货号的数量超过${most}件，是否继续操作？`;
    return (await VekApiUI.confirmPop({ msg: question, sureText: '继续收银' })) === true;
  },
});
