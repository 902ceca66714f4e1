import { definePage, oneAtATime, Vek, VekApi, VekApiUI } from 'core';
import { saveDistributor } from '../_distributor';
import { isPresale, mode } from '../_mode';
import { isScanned } from '../_payTypes';
import { bill_id, callByCode, depot_id, header, isReturn, read } from '../_sale';
import { missing, ordinary, parts, payinfo } from './_split';

const ask = async (msg: string, sureText: string) => (await VekApiUI.confirmPop({ msg, cancelText: '取消', sureText })) === true;

/** From the split to the page that takes the money. */
export const handover = definePage({
  createOrder: oneAtATime(async () => {
    const gap = handover.findGap();
    if (gap) void VekApiUI.showToast(gap);
    else if (await handover.confirmPayment()) await handover.handOver();
  }),

  /** What would keep the server from taking the bill after the customer has paid. */
  findGap(): string | undefined {
    if (isPresale) return payinfo.PSUMS < payinfo.ZDSUMS ? '实收金额不能小于最低应收' : undefined;
    if (missing()) return `还有￥${missing()}没有分配收款方式`;
    const isDivided = payinfo.PSUMS > 0 && parts.filter((part) => part.amount && isScanned(part)).length > 1;
    return isDivided ? '微信支付、支付宝支付、收钱吧、富友POS、京东支付不能同时存在' : undefined;
  },

  async confirmPayment(): Promise<boolean> {
    if (isReturn()) {
      VekApiUI.loader.show();
      const { success, data } = await VekApi.invokeV3Java('miraBillsPaymentService.back.BackClothsRemind', { v1: { bill_id } });
      return ask(success && data ? String(data) : '是否确定要退款?', '退款');
    }
    const negative = parts.filter(({ amount }) => amount < 0).map(({ name, amount }) => `${name}【${amount}】`);
    if (negative.length) return ask(`以下收款方式金额存在负数：\n${negative.join('\n')}\n是否确定继续收银?`, '继续收银');
    // Who still has to scan the customer's code has time to change his mind.
    const used = ordinary().filter(({ amount }) => amount);
    const sums = used.map(({ name, amount }) => `${name}￥${amount}`).join('，');
    return used.some(isScanned) || ask(`${sums}\n是否确定要收银`.trim(), '确定');
  },

  async handOver() {
    VekApiUI.loader.show();
    const [found, mobile] = await Promise.all([callByCode('BBJ7'), callByCode('BBJA')]);
    if (!found.success) return void VekApiUI.showToast(found.msg || '零售单据不存在');
    await saveDistributor('继续收银');
    const used = ordinary().filter(({ amount }) => amount);
    const byPhone = used.filter(isScanned).at(-1);
    const { vip_id, saleDepot, makeup } = device.page.params;
    VekApiUI.openWindow('base', 'paycode', {
      title: mode.paymentTitle, content: `${mode.folder}/shop_paycode`,
      payinfo: { ...payinfo, mobilePay: Boolean(byPhone), BILL_ID: bill_id },
      pay_type: (byPhone ?? used[0])?.code, vip_id, bill_id, bill_type: read('BILL_TYPE'), department_id: depot_id, makeup,
      ...(isPresale ? { presale_type: Vek.getVal(payinfo.presale_type, 'PRESALE_TYPE', '1') } : { bill_info: header, saleDepot }),
      // The server doesn't let this bill be split again.
      ...(mobile.success || mobile.unanswered ? {} : { closeWin: device.page.window }),
    });
  },
});
