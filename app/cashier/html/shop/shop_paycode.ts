import { $, Brel, createRows, definePage, oneAtATime, VekApiUI } from 'core';
import { mode } from '../../_mode';
import { yuan } from '../../_payTypes';
import { bill_id } from '../../_sale';
import { collecting } from '../../payment/_collecting';
import { amount, forgetPayment, isMobile, keepPayment, parts, payinfo } from '../../payment/_facts';
import { isFinished, isSubmitting, submission } from '../../payment/_submission';

/** Takes the customer's money and makes the bill a sale. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!payinfo.BILL_CODE) {
      void VekApiUI.showToast('获取支付信息失败');
      return device.windows.close();
    }
    keepPayment();
    page.showSums();
    const { bill_info } = device.page.params;
    if (bill_info) void Brel.setRightTopBillSaleDepotInfo(bill_info);
    void (isMobile ? collecting.collect() : submission.onPaySuccess());
  },

  showSums() {
    const isDivided = parts.length > 1;
    $('.figure-name').text(`${isDivided ? '' : parts[0]?.name ?? ''}${amount < 0 ? '退款' : '收款'}`);
    $('.sum').text(`￥${Math.abs(amount)}`);
    $('.facts').toggleClass('dn', !isDivided).append(createRows(VekApiUI.getTemplateByID('fact'), parts, (part) => ({ sum: yuan(part.amount) })));
  },

  /** The back key. The window closes by itself only when the sale is made. */
  onKeyBackCall(): boolean {
    if (isFinished) return true;
    // Who left now might sell the same goods again.
    if (isSubmitting) void VekApiUI.showToast('正在提交单据，请稍候');
    else void page.leave();
    return false;
  },

  leave: oneAtATime(async () => {
    const isSure = await VekApiUI.confirmPop('结算尚未完成，确定关闭当前界面?');
    if (isSure && !isFinished) await page.giveUp();
  }),

  /** Back to the settlement, with nothing that the customer could still pay. */
  async giveUp() {
    // An order that is paid once more keeps its payment.
    if (isMobile && bill_id) {
      VekApiUI.loader.show();
      const failure = await collecting.cancelPayment();
      if (failure) void VekApiUI.showToast(failure);
      if (failure !== '') return;
    }
    forgetPayment();
    device.windows.close();
  },

  toShopCart() {
    device.windows.closeAbove(mode.cartWindow);
    // After a restart there may be no cart below.
    device.windows.close();
  },

  toViewOrderInfo() {
    const { BILL_CODE: order_id } = payinfo;
    VekApiUI.openWindow('base', 'order_detail', {
      title: '零售单详情', content: 'html/order/retail/detail', order_id, order_code: order_id, closeWin: device.page.window,
    });
  },
});
