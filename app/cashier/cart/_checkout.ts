import { definePage, Vek, VekApi, VekApiUI } from 'core';
import { isPresale, mode } from '../_mode';
import { adding } from './_adding';
import { bill } from './_bill';
import { clerks } from './_clerks';
import { followsSale, hasLineClerks, header, isReturn, settings, storeId } from './_facts';
import { channelTerm } from './_head';
import { bindActivities, completeBill } from './_later';
import { allLines, lines, tickedLines, totals } from './_lines';
import { allSaved } from './_saving';
import { wholeBill } from './_wholeBill';

const { Pos } = VekApi;

const call = (name: string, v1: object) => VekApi.invokeV3Java(`miraBillsCheckoutService.${name}`, { v1 });

/** What speaks against the sale of a bill, if anything does. The server is asked all of it at once. */
type Check = (bill_id: string) => Promise<string | undefined>;

const checks: Record<string, Check> = {
  async stock(bill_id) {
    const { success, msg } = await Pos.checkOutStockJava(bill_id, null, storeId());
    return success ? undefined : msg;
  },

  /** Some goods are only ever given away with others. */
  async gifts(bill_id) {
    const { success, msg, data } = await call('CheckRetailSubTmpForFreeService', { bill_id, op_scene: '1' });
    if (!success) return msg || '检查收银时赠送款式是否允许单独录入销售失败';
    return Vek.getVal(Vek.getJson(data), 'data') === false ? '赠送款式不允许单独录入销售！' : undefined;
  },

  async sets(bill_id) {
    if (isPresale) return undefined;
    const { status, msg } = await VekApi.invokeOld('B9UJ', { depot_id: storeId(), bill_id });
    return String(status) === '1' ? undefined : `【B9UJ】${msg || '验证收银是否有搭配款失败'}`;
  },

  /** Goods can't come back before they were sold. */
  async returnDate(bill_id) {
    if (!isReturn() && !['10', '20'].includes(header.type)) return undefined;
    const { success, msg } = await call('CheckReturnGreaterSetdate', { bill_id, bill_date: header.setAt });
    return success ? undefined : msg || '检查退换货时间是否在原单销售日期之前失败';
  },

  async stocktaking(bill_id) {
    const { success, msg } = await Pos.CheckOutCheckInfo({ bill_id, depot_id: storeId(), checktype: mode.checktype });
    return success ? undefined : msg || '检查在销售日期内是否存在盘点单失败';
  },
};

/** What the clerk still has to do, as far as the cart can tell by itself. */
function findGap(): string | undefined {
  if (!tickedLines().length) return '请先添加商品';
  if (isPresale && settings.needsChannel === '1' && !header.channel) return `请选择${channelTerm()}！`;
  const line = hasLineClerks() && !followsSale() && allLines().find(({ clerkName }) => !clerkName);
  if (!line) return undefined;
  lines.showLine(line.id);
  return '存在商品尚未选择营业员，请先选择！';
}

let isChecking = false;

/** The footer's buttons, and the way to the checkout. */
export const checkout = definePage({
  onFooterAction(action: string, value?: unknown) {
    const actions: Record<string, () => unknown> = {
      fnCheckout: checkout.onCheckoutClick,
      fnGiveDiscount: wholeBill.onSetBillRateClick,
      fnSetEmpty: wholeBill.deleteBill,
      fnMakePresent: () => adding.onSetBillFree(String(value) === 'true'),
    };
    void actions[action]?.();
  },

  async onCheckoutClick() {
    if (isChecking) return;
    isChecking = true;
    try {
      await allSaved();
      const gap = findGap();
      if (gap) void VekApiUI.showToast(gap);
      else if ((await completeBill()) && (await checkout.confirmUnticked())) await checkout.check(header.id);
    } finally {
      isChecking = false;
    }
  },

  /** A tick counts in the total alone: the customer would pay for the other goods too. */
  async confirmUnticked(): Promise<boolean> {
    const { pieces } = totals(allLines().filter(({ isTicked }) => !isTicked));
    if (tickedLines().length === allLines().length) return true;
    const msg = `有${pieces}件商品没有勾选，但还在单上，\n结账共￥${totals(allLines()).amount}。\n不要的商品请先删除。`;
    return (await VekApiUI.confirmPop({ msg, sureText: '一起结账', cancelText: '返回' })) === true;
  },

  /** Locks the bill, so that nobody changes it while it is checked, and goes on to the checkout. */
  async check(bill_id: string) {
    VekApiUI.loader.show();
    const found = await Pos.isOrderExit(bill_id, null, storeId());
    if (!found.success) {
      void VekApiUI.showToast(found.msg);
      return bill.load();
    }
    if (!(await Pos.openPos(bill_id, null, storeId()))) return;
    const isFine = await checkout.isFine(bill_id);
    const isReleased = await Pos.cancelPos(bill_id, null, storeId());
    if (isFine && isReleased) checkout.openCheckout(bill_id);
  },

  async isFine(bill_id: string): Promise<boolean> {
    const objections = await Promise.all(Object.values(checks).map((check) => check(bill_id)));
    const msg = objections.find((objection) => objection);
    if (msg) {
      void VekApiUI.alertPop({ msg });
      return false;
    }
    return (await clerks.doSetCurBillClerk()) && (await bindActivities(bill_id)) && checkout.checkBillSkuNum(bill_id);
  },

  /** Many pieces of one SKU may be a slip of the finger. */
  async checkBillSkuNum(bill_id: string): Promise<boolean> {
    const { success, msg, data } = await call('CheckRetailSubTmpSkuNumsService', { bill_id });
    if (!success) {
      void VekApiUI.showToast(msg || '检查零售单单个SKU的数量是否超出限制失败');
      return false;
    }
    const [count, most] = ['SkuCount', 'Pars5105'].map((name) => Vek.getFloatValue(Vek.getVal(data, name, '1')));
    if (!count) return true;
    const question = `当前零售单有${count}个货号的数量超过${most}件，是否继续操作？`;
    return (await VekApiUI.confirmPop({ msg: question, sureText: '继续收银' })) === true;
  },

  openCheckout(bill_id: string) {
    const sum = (price: 'price' | 'tagPrice') => allLines().reduce((total, line) => total + line[price] * line.quantity, 0);
    VekApiUI.openWindow('base', 'account_cards', {
      title: mode.checkoutTitle,
      content: `${mode.folder}/shop_account_cards`,
      bill_id,
      department_id: storeId(),
      state: false,
      makeup: device.page.params.makeup,
      fc_user: VekApi.data('fc_user'),
      saleDepot: VekApi._d_saleDepot,
      ssums: sum('price'),
      jsums: sum('tagPrice'),
    });
  },
});
