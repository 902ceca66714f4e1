import { $, Brel, definePage, Lang, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, figure, money, oneAtATime } from 'kit';
import { mode } from '../../_mode';
import { asReceived, brandOf, isScanned, ordinaryOf, sumOf } from '../../_payTypes';
import { bill_id, isBegunHere } from '../../_sale';
import { collecting } from '../../payment/_collecting';
import {
  amount,
  billType,
  forgetPayment,
  isMobile,
  isRefund,
  isResumed,
  keepPayment,
  parts,
  pay_type,
  payinfo,
} from '../../payment/_facts';
import { checkPayLinkTask, closeLink, link } from '../../payment/_link';
import { linkTab } from '../../payment/_linkTab';
import { alone, askToWait, isBusy } from '../../payment/_steps';
import { canCloseWin, isPaid, isSubmitting, show, submission } from '../../payment/_submission';

const { bill_info } = device.page.params;

/** Whether the payment is cancelled when the clerk leaves. Otherwise it stays open, and the clerk can return to it later. */
const isCancellable = mode.cancelledBillTypes.includes(billType);

const payTypeNumbers: Record<string, number> = {
  CASH: 0,
  ALIPAY: 1,
  WXPAY: 2,
  FUYOUCARD: 3,
  FUYOUWXPAY: 4,
  FUYOUALIPAY: 5,
  JDPAY: 7,
  PUFACARD: 8,
  MISICBCPAY: 9,
  SQBWXPAY: 10,
  SQBALIPAY: 11,
  MCHCONPON: 99,
  PLATCONPON: 100,
};

/** Takes the customer's money and makes the bill a sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!payinfo.BILL_CODE) {
      void VekApiUI.showToast('获取支付信息失败');
      return device.windows.close();
    }
    // The clerk may have left this payment after the customer had paid.
    const isBegun = isBegunHere(bill_id);
    keepPayment();
    VekApi.on('PaySuccess', submission.onPaySuccess);
    if (bill_info) void Brel.setRightTopBillSaleDepotInfo(bill_info);
    page.onPayStatus_0();
    if (!isMobile) return void collecting.onPayStatus_2();
    // The stored link belongs to another bill.
    if (!link && bill_id) VekApi.storage('link_info', '');
    void checkPayLinkTask();
    void linkTab.offerTabs();
    // An order whose money is collected once more has no `bill_id`.
    void (link || isResumed || isBegun || !bill_id ? collecting.collect(link && linkTab.resumeLink) : collecting.begin());
  },

  onPayStatus_0() {
    page.setOrderInfo(payinfo);
    $('.state').attr({ 'data-kind': brandOf(pay_type) ?? null, 'data-number': page.getPayTypeIntValue() ?? null });
  },

  setOrderInfo({ YHQSSUMS, DZQSSUMS, JFDXSSUMS, CZKSSUMS, VIPPURSESUMS, YSUMS }: ServerRecord) {
    const deductions = Object.entries({
      [Lang.get('YOU_HUI_QUAN') ?? '优惠券']: YHQSSUMS,
      抵用券: DZQSSUMS,
      [`${Lang.get('JI_FEN') ?? '积分'}抵现`]: JFDXSSUMS,
      储值卡: CZKSSUMS,
      会员钱包: VIPPURSESUMS,
      优惠: YSUMS,
    })
      .filter(([, sum]) => Number(sum))
      .map(([name, sum]) => ({ name, amount: sum }));
    const received = ordinaryOf(parts).map((part) => ({ ...part, amount: asReceived(part.amount, payinfo) }));
    const rows = [...received, ...deductions];
    $('.figure-name').text(isRefund ? '退款' : '收款');
    // A customer who pays compares the figure with the one on his phone.
    const byPhone = isRefund ? 0 : asReceived(sumOf(parts.filter(isScanned)), payinfo);
    $('.sum').text(money(Math.abs(byPhone || amount)));
    draw('.facts', 'fact', rows, (row) => ({ amount: figure(row.amount) })).toggleClass('dn', !rows.length);
  },

  getPayTypeIntValue: (): number | undefined => payTypeNumbers[pay_type],

  /** The back key. The window closes at once only when the sale is made. */
  onKeyBackCall(): boolean {
    if (canCloseWin) return true;
    // If the clerk left now, she might sell the same goods again.
    if (isSubmitting) void VekApiUI.showToast('正在提交单据，请稍候');
    else if (isBusy && !isPaid) askToWait();
    else void page.leave();
    return false;
  },

  leave: oneAtATime(async () => {
    if (await VekApiUI.confirmPop('结算尚未完成，确定关闭当前界面?')) await page.giveUp();
  }),

  /** Goes back to the settlement, after everything that the customer could still pay was cancelled. */
  async giveUp() {
    // The money may have come while the question was open.
    if (isSubmitting || canCloseWin) return;
    if (isMobile && isPaid) {
      // The customer has paid, which can't be cancelled. The payment is stored, so that the bill can still be submitted, at the
      // latest after a restart.
      keepPayment();
      return device.windows.close();
    }
    await alone(async () => {
      const failure = isMobile ? await page.cancelAll() : '';
      if (failure) void VekApiUI.showToast(failure);
      if (failure !== '') return;
      if (!isMobile || isCancellable) forgetPayment();
      device.windows.close();
    });
  },

  /** Cancels the link and the payment. Answers as `cancelPayment` does. */
  async cancelAll(): Promise<string | undefined> {
    VekApiUI.loader.show();
    // The link is closed for every kind of bill: nobody would notice that it was paid.
    const failure = await closeLink();
    if (failure !== '' || !isCancellable) return failure;
    // If the cancel fails, the closed link must not stay on the screen.
    if ($('.state .qr').length) show('noLink');
    return collecting.cancelPayment();
  },

  toShopCart() {
    device.windows.closeAbove(mode.cartWindow);
    // After a restart there may be no cart to go back to, so this window has to close by itself.
    device.windows.close();
  },

  toViewOrderInfo() {
    const { BILL_CODE: order_id } = payinfo;
    VekApiUI.openWindow('base', 'order_detail', {
      title: '零售单详情',
      content: 'html/order/retail/detail',
      order_id,
      order_code: order_id,
      closeWin: device.page.window,
    });
  },
});
