import { definePage, oneAtATime, type RequestResult, Vek, VekApi, VekApiUI } from 'core';
import { byList, type Check, noSets } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, billTime, callByCode, callCheckout, depot_id, read, takesBack } from '../_sale';
import { adding } from './_adding';
import { bill } from './_bill';
import { clerks } from './_clerks';
import { channelTerm } from './_head';
import { bindActivities, completeBill } from './_later';
import { allLines, lines, tickedLines, totals } from './_lines';
import { allSaved } from './_saving';
import { followsSale, hasLineClerks, settings } from './_settings';
import { wholeBill } from './_wholeBill';

const { Pos } = VekApi;

const checks: Check[] = [
  async () => {
    const { success, msg } = await Pos.checkOutStockJava(bill_id, null, depot_id);
    return success ? undefined : msg;
  },
  // Some goods are only ever given away with others.
  async () => {
    const { success, msg, data } = await callCheckout('CheckRetailSubTmpForFreeService', { op_scene: '1' });
    if (!success) return msg || '检查收银时赠送款式是否允许单独录入销售失败';
    return Vek.getVal(Vek.getJson(data), 'data') === false ? '赠送款式不允许单独录入销售！' : undefined;
  },
  // Goods can't come back before they were sold.
  async () => {
    if (!takesBack()) return undefined;
    const { success, msg } = await callCheckout('CheckReturnGreaterSetdate', { bill_date: billTime() });
    return success ? undefined : msg || '检查退换货时间是否在原单销售日期之前失败';
  },
  byList(mode.checktypes[0]!, '检查在销售日期内是否存在盘点单失败'),
  ...(isPresale ? [] : [noSets]),
];

/** What the clerk still has to do, as far as the cart can tell by itself. */
function findGap(): string | undefined {
  if (!tickedLines().length) return '请先添加商品';
  if (settings.needsChannel === '1' && !read('BILL_SELLTYPE')) return `请选择${channelTerm()}！`;
  const line = hasLineClerks() && !followsSale() && allLines().find(({ clerkName }) => !clerkName);
  if (!line) return undefined;
  lines.showLine(line.id);
  return '存在商品尚未选择营业员，请先选择！';
}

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

  onCheckoutClick: oneAtATime(async () => {
    await allSaved();
    const gap = findGap();
    if (gap) void VekApiUI.showToast(gap);
    else if ((await completeBill()) && (await checkout.confirmUnticked())) await checkout.check();
  }),

  /** A tick counts in the total alone: the customer would pay for the other goods too. */
  async confirmUnticked(): Promise<boolean> {
    const { pieces } = totals(allLines().filter(({ isTicked }) => !isTicked));
    if (tickedLines().length === allLines().length) return true;
    const msg = `有${pieces}件商品没有勾选，但还在单上，\n结账共￥${totals(allLines()).amount}。\n不要的商品请先删除。`;
    return (await VekApiUI.confirmPop({ msg, sureText: '一起结账', cancelText: '返回' })) === true;
  },

  /** Locks the bill, so that nobody changes it while it is checked, and goes on to the checkout. */
  async check() {
    VekApiUI.loader.show();
    const [found, isLocked] = await Promise.all([callByCode('BBJ7'), Pos.openPos(bill_id, null, depot_id)]);
    if (!found.success) void VekApiUI.showToast(found.unanswered ? found.msg : '单据已不存在');
    const isFine = found.success && isLocked && (await checkout.isFine());
    const isReleased = isLocked && (await Pos.cancelPos(bill_id, null, depot_id));
    if (isFine && isReleased) checkout.openCheckout();
    else if (!found.success && !found.unanswered) await bill.load();
  },

  async isFine(): Promise<boolean> {
    const counted = callCheckout('CheckRetailSubTmpSkuNumsService');
    const objections = await Promise.all(checks.map((check) => check()));
    const msg = objections.find((objection) => objection);
    if (msg) {
      void VekApiUI.alertPop({ msg });
      return false;
    }
    return (await clerks.doSetCurBillClerk()) && (await bindActivities()) && checkout.confirmCount(await counted);
  },

  /** Many pieces of one SKU may be a slip of the finger. */
  async confirmCount({ success, msg, data }: RequestResult): Promise<boolean> {
    if (!success) {
      void VekApiUI.showToast(msg || '检查零售单单个SKU的数量是否超出限制失败');
      return false;
    }
    const [count, most] = ['SkuCount', 'Pars5105'].map((name) => Vek.getFloatValue(Vek.getVal(data, name, '1')));
    if (!count) return true;
    const question = `当前零售单有${count}个货号的数量超过${most}件，是否继续操作？`;
    return (await VekApiUI.confirmPop({ msg: question, sureText: '继续收银' })) === true;
  },

  openCheckout() {
    const sum = (price: 'price' | 'tagPrice') => allLines().reduce((total, line) => total + line[price] * line.quantity, 0);
    VekApiUI.openWindow('base', 'account_cards', {
      title: mode.checkoutTitle,
      content: `${mode.folder}/shop_account_cards`,
      bill_id,
      department_id: depot_id,
      state: false,
      makeup: device.page.params.makeup,
      fc_user: VekApi.data('fc_user'),
      saleDepot: VekApi._d_saleDepot,
      ssums: sum('price'),
      jsums: sum('tagPrice'),
    });
  },
});
