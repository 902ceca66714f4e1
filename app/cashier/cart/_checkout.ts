import { definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, callByCode, depot_id, ofBill, read } from '../_sale';
import { bill, isShown } from './_bill';
import { checks, countSkus } from './_checks';
import { clerks } from './_clerks';
import { gift } from './_gift';
import { channelTerm } from './_head';
import { bindActivities, completeBill, laterActions } from './_later';
import { allLines, lines, tickedLines, totals } from './_lines';
import { followsSale, hasLineClerks, settings } from './_settings';
import { wholeBill } from './_wholeBill';

const { Pos } = VekApi;

/** What the clerk still has to do, as far as the cart can tell by itself. */
function findGap(): string | undefined {
  if (!tickedLines().length) return '请先添加商品';
  if (settings.needsChannel === '1' && !read('BILL_SELLTYPE')) return `请选择${channelTerm()}！`;
  const line =
    hasLineClerks() && !followsSale() && allLines().find(({ clerkId, clerkName }) => !clerkName || (isPresale && !clerkId));
  if (!line) return undefined;
  lines.showLine(line.id);
  return '存在商品尚未选择营业员，请先选择！';
}

/** The footer's buttons, and the way to the checkout. */
export const checkout = definePage({
  onFooterAction(action: string, value?: unknown) {
    const actions: Record<string, () => unknown> = {
      ...laterActions,
      fnCheckout: checkout.onCheckoutClick,
      fnGiveDiscount: wholeBill.onSetBillRateClick,
      fnSetEmpty: wholeBill.deleteBill,
      fnMakePresent: () => gift.onSetBillFree(value === true),
    };
    void actions[isPresale ? 'fnCheckout' : action]?.();
  },

  onCheckoutClick: oneAtATime(async () => {
    if (!(await isShown()) || !passes(findGap())) return;
    if ((await completeBill()) && (await checkout.confirmUnticked()) && (await checkout.check())) checkout.openCheckout();
  }),

  /** A tick counts in the total alone: the customer would pay for the other goods too. */
  async confirmUnticked(): Promise<boolean> {
    const unticked = allLines().filter(({ isTicked }) => !isTicked);
    if (!unticked.length) return true;
    const msg = `有${totals(unticked).pieces}件商品没有勾选，但还在单上，\n结账共￥${totals(allLines()).amount}。\n不要的商品请先删除。`;
    return (await VekApiUI.confirmPop({ msg, sureText: '一起结账', cancelText: '返回' })) === true;
  },

  /** The bill is locked, so that nobody changes it while it is checked, and free again whatever comes of it. */
  async check(): Promise<boolean> {
    VekApiUI.loader.show();
    const found = await callByCode('BBJ7', ofBill());
    if (!found.success) {
      void VekApiUI.showToast(found.unanswered ? found.msg : '单据已不存在');
      if (!found.unanswered) void bill.refresh();
      return false;
    }
    if (isPresale && !(await Pos.cancelPos(bill_id, null, depot_id))) return false;
    if (!(await Pos.openPos(bill_id, null, depot_id))) return false;
    const isFine = await checkout.isFine();
    VekApiUI.loader.show();
    return (await Pos.cancelPos(bill_id, null, depot_id)) && isFine;
  },

  /** None of the checks changes the bill, so the server is asked all of them at once. */
  async isFine(): Promise<boolean> {
    const counted = countSkus();
    const [lack, ...objections] = await Promise.all([
      checks.CheckOutStock(),
      checks.checkStyleFree(),
      checks.checkStyleAllot(),
      checks.checkReturnBillSetdate(),
      checks.checkOutCheck(),
    ]);
    if (lack) {
      void VekApiUI.alertPop(lack);
      return false;
    }
    return (
      passes(...objections) && (await clerks.doSetCurBillClerk()) && (await bindActivities()) && checks.checkBillSkuNum(counted)
    );
  },

  openCheckout() {
    const sum = (price: 'price' | 'tagPrice') => allLines().reduce((total, line) => total + line[price] * line.quantity, 0);
    VekApiUI.openWindow('base', 'account_cards', {
      title: mode.checkoutTitle,
      content: `${mode.folder}/shop_account_cards`,
      bill_id,
      department_id: depot_id,
      state: false,
      fc_user: VekApi.data('fc_user'),
      ssums: sum('price'),
      ...(isPresale ? { makeup: device.page.params.makeup } : { jsums: sum('tagPrice'), saleDepot: VekApi._d_saleDepot }),
    });
  },
});
