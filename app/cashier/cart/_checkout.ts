import { definePage, VekApi, VekApiUI } from 'core';
import { money, oneAtATime } from 'kit';
import { hasChannel, hasReason, hasShift } from '../_attributes';
import { passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, callByCode, depot_id, ofBill, readLines } from '../_sale';
import { activities } from './_activities';
import { bill, isShown } from './_bill';
import { checks, countSkus } from './_checks';
import { clerks } from './_clerks';
import { colleagues } from './_colleagues';
import { gift } from './_gift';
import { allLines, type Line, lines, tickedLines, totals } from './_lines';
import { parked } from './_parked';
import { seller } from './_seller';
import { floorTerm, followsSale, hasLineClerks, settings } from './_settings';
import { wholeBill } from './_wholeBill';

const { Pos } = VekApi;

/** False when a line lacks something. The clerk is then told what, and the line is scrolled into view. */
function allHave(what: string, lacks: (line: Line) => boolean): boolean {
  const line = !followsSale() && allLines().find(lacks);
  if (!line) return true;
  lines.showLine(line.id);
  return passes(`存在商品尚未选择${what}，请先选择！`);
}

/** Whether the clerk has entered all that the bill needs before the checkout. If not, she is told what is missing. */
async function isComplete(): Promise<boolean> {
  if (!tickedLines().length) return passes('请先添加商品');
  if (isPresale && !(hasChannel(settings.needsChannel === '1') && (await hasReason()) && hasShift(settings.needsShift === '1')))
    return false;
  return (
    allHave('营业员', ({ clerkId, clerkName }) => hasLineClerks() && (!clerkName || (isPresale && !clerkId))) &&
    allHave(floorTerm(), ({ floorId }) => settings.needsFloor === '1' && !floorId) &&
    seller.hasSeller()
  );
}

/** The footer's buttons, and the way to the checkout. */
export const checkout = definePage({
  onFooterAction(action: string, value?: unknown) {
    const actions: Record<string, () => unknown> = {
      fnKeepRetail: parked.keepOrder,
      fnGetRetail: parked.getKeepOrder,
      fnCheckout: checkout.onCheckoutClick,
      fnGiveDiscount: wholeBill.onSetBillRateClick,
      fnSetEmpty: wholeBill.deleteBill,
      fnMakePresent: () => gift.onSetBillFree(value === true),
    };
    void actions[isPresale ? 'fnCheckout' : action]?.();
  },

  onCheckoutClick: oneAtATime(async () => {
    if (!(await isShown()) || !(await isComplete())) return;
    if ((await checkout.confirmUnticked()) && (await checkout.check())) checkout.openCheckout();
  }),

  /**
   * Ticks only change the total on the screen: the customer would pay for the unticked goods too. So the clerk is asked first.
   */
  async confirmUnticked(): Promise<boolean> {
    const unticked = allLines().filter(({ isTicked }) => !isTicked);
    if (!unticked.length) return true;
    const msg = `有${totals(unticked).pieces}件商品没有勾选，但还在单上，\n结账共${money(totals(allLines()).amount)}。\n不要的商品请先删除。`;
    return (await VekApiUI.confirmPop({ msg, sureText: '一起结账', cancelText: '返回' })) === true;
  },

  /** Checks the bill. It is locked meanwhile, so that nobody changes it, and released afterwards, whatever the result. */
  async check(): Promise<boolean> {
    if (!(await checkout.isThere())) return false;
    if (isPresale && !(await Pos.cancelPos(bill_id, null, depot_id))) return false;
    if (!(await Pos.openPos(bill_id, null, depot_id))) return false;
    // None of these checks changes the bill, so they all run at once. A presale's lines are bound to activities at the checkout.
    const [counted, demands, known] = [countSkus(), isPresale ? undefined : activities.askDemands(), clerks.askForBill()];
    const [lack, ...objections] = await Promise.all([
      checks.CheckOutStock(),
      checks.checkStyleFree(),
      checks.checkStyleAllot(),
      checks.checkReturnBillSetdate(),
      checks.checkOutCheck(),
    ]);
    const isFine = !lack && passes(...objections) && (await clerks.doSetCurBillClerk(known));
    VekApiUI.loader.show();
    const isReleased = await Pos.cancelPos(bill_id, null, depot_id);
    // Refreshing the cart tries again to release the bill. Otherwise colleagues would wait for nothing.
    if (!isReleased) void bill.refresh();
    if (lack) void VekApiUI.alertPop(lack);
    if (!isReleased || !isFine) return false;
    return (isPresale || (await activities.checkStyleBindShopActivity(demands))) && checks.checkBillSkuNum(counted);
  },

  /** False when the bill is gone, or holds other goods than the clerk wants to sell. */
  async isThere(): Promise<boolean> {
    VekApiUI.loader.show();
    const reading = readLines();
    const { success, msg, unanswered } = await callByCode('BBJ7', ofBill());
    if (success) return (await colleagues.confirmGoods('继续结账', reading)) && isComplete();
    void VekApiUI.showToast(unanswered ? msg : '单据已不存在');
    if (!unanswered) void bill.refresh();
    return false;
  },

  openCheckout() {
    bill.goCollecting();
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
