import { definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime, text } from 'kit';
import { type Objection, passes } from '../_checks';
import { saveDistributor } from '../_distributor';
import { isPresale, mode } from '../_mode';
import { isScanned, yuan } from '../_payTypes';
import { bill_id, callByCode, depot_id, header, isReturn, ofBill, read } from '../_sale';
import { changeWords, findChange } from '../_seenBill';
import { missing, parts, payinfo } from './_split';
import { selectedParts } from './_tiles';

const ask = async (msg: string, sureText = '确定') => (await VekApiUI.confirmPop({ msg, sureText })) === true;
const byPhone = () => parts.filter((part) => part.amount && isScanned(part));

/** Says what would make the server refuse the bill after the customer has paid. */
function findGap(): string | undefined {
  if (isPresale && payinfo.PSUMS < payinfo.ZDSUMS) return '实收金额不能小于最低应收';
  if (!isPresale && missing()) return `还有${yuan(missing())}没有分配收款方式`;
  return payinfo.PSUMS > 0 && byPhone().length > 1 ? '微信支付、支付宝支付、收钱吧、富友POS、京东支付不能同时存在' : undefined;
}

/** The checks between the split and the page that takes the money. */
const handover = definePage({
  createOrder: oneAtATime(async () => {
    if (passes(findGap()) && (await (isReturn() ? handover.checkBackRemind() : handover.confirmSale())))
      await handover.handOver();
  }),

  /** The server may have something to remind the clerk of before money goes back. */
  async checkBackRemind(): Promise<boolean> {
    VekApiUI.loader.show();
    const { success, data } = await VekApi.invokeV3Java('miraBillsPaymentService.back.BackClothsRemind', { v1: { bill_id } });
    return success && data && typeof data === 'string' ? ask(data) : ask('是否确定要退款?', '退款');
  },

  confirmSale(): Promise<boolean> {
    const negative = parts.filter(({ amount }) => amount < 0).map(({ name, amount }) => `${name}【${amount}】`);
    return negative.length
      ? ask(`以下收款方式金额存在负数：\n${negative.join('\n')}\n是否确定继续收银?`, '继续收银')
      : ask('是否确定要收银');
  },

  /** Whether the clerk can come back from the payment. False when the server doesn't let this bill be split again. */
  async isMobilePay(): Promise<boolean> {
    const { success, unanswered } = await callByCode('BBJA', ofBill());
    return success || Boolean(unanswered);
  },

  async findLack(): Objection {
    const { success, msg } = await VekApi.Pos.checkOutStockJava(bill_id, null, depot_id);
    return success ? undefined : msg;
  },

  async handOver() {
    VekApiUI.loader.show();
    // Since the clerk began, a colleague may have changed the bill, or another store may have sold its last piece of the goods.
    const [found, canComeBack, lack, changed] = await Promise.all([
      callByCode('BBJ7', ofBill()),
      handover.isMobilePay(),
      handover.findLack(),
      findChange(payinfo),
    ]);
    if (!passes(found.success ? '' : found.msg || '零售单据不存在')) return;
    // Only the checkout shows a new member or store, and gives a member her prices.
    const isShownHere = changed === 'amount' || changed === 'goods';
    if (isShownHere) VekApi.fire('billChanged');
    const wayOn = isShownHere ? '请核对后再结算' : '请返回购物车重新结账';
    const objection = lack || (changed && `${changeWords[changed]}，${wayOn}`);
    if (objection) return void VekApiUI.alertPop(objection);
    if (!(await saveDistributor('继续收银'))) return;
    const scanned = byPhone().at(-1);
    const { vip_id, saleDepot, fc_user } = device.page.params;
    VekApiUI.openWindow('base', 'paycode', {
      title: mode.paymentTitle,
      content: `${mode.folder}/shop_paycode`,
      payinfo: { ...payinfo, mobilePay: Boolean(scanned), BILL_ID: bill_id },
      pay_type: (scanned ?? selectedParts()[0])?.code,
      vip_id,
      bill_id,
      bill_type: read('BILL_TYPE'),
      department_id: depot_id,
      // `fc_user` is stored with the payment: a distributor's payment is resumed in whichever store he sells for.
      fc_user,
      ...(isPresale ? { presale_type: text(payinfo.presale_type, 'PRESALE_TYPE') } : { bill_info: header, saleDepot }),
      ...(canComeBack ? {} : { closeWin: device.page.window }),
    });
    // When the clerk comes back from the payment, another amount may be due.
    const stop = device.events.on('viewappear', () => {
      stop();
      VekApi.fire('billChanged');
    });
  },
});
