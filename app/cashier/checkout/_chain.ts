import { definePage, getSystemParameter, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { number, oneAtATime } from 'kit';
import { ask, passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { answerOf, askAndClose } from '../_questions';
import { bill_id, depot_id, header, isReturn, ofBill, read } from '../_sale';
import { allSaved } from '../_saving';
import { askToBind, findUnbound } from '../_unboundLines';
import { checking } from './_checks';
import { coupons } from './_coupons';
import { details } from './_details';
import { lockBill } from './_lock';
import { bound, member } from './_member';
import { couponEntry } from './_memberCoupons';
import { offers } from './_offers';
import { confirmBySms } from './_sms';
import { sum } from './_sum';
import { cardEntry } from './_valueCards';

const { Pos } = VekApi;

/** Asks how the store rounds the money that it receives. A failure is only shown when the answer is needed. */
const askRounding = () => Promise.all(['5012', '5013'].map((code) => getSystemParameter(code, depot_id, null, () => {})));

/** Undefined after a failure, which is shown. */
async function readRounding(asked: ReturnType<typeof askRounding>): Promise<{ _5012_?: string; _5013_?: string } | undefined> {
  const [_5012_, _5013_] = await asked;
  const isRead = passes(
    _5012_ === undefined ? '获取收款金额四舍五入类型设置失败' : '',
    _5013_ === undefined ? '获取收款金额小数位数设置失败' : '',
  );
  return isRead ? { _5012_, _5013_ } : undefined;
}

const askStock = () => Pos.checkOutStockJava(bill_id, null, depot_id);

/** The steps from the checkout to the payment. A step that answers false has told the clerk why, and the bill stays as it is. */
export const chain = definePage({
  onNext: oneAtATime(async () => {
    const steps = [
      chain.isAllEntered,
      checking.isOpen,
      isPresale ? chain.releaseBill : details.isComplete,
      chain.checkBillDxScore,
      coupons.saveCoupons,
      checking.isSellable,
      // The mall's activities change prices, on which the birthday discount depends.
      chain.checkActivities,
      offers.offerBirthday,
    ];
    for (const step of steps) {
      VekApiUI.loader.show();
      // The overlay disappears as soon as the step waits for the clerk and not for the server.
      const done = step();
      VekApiUI.loader.hide(100);
      if (!(await done)) return;
    }
    const payinfo = await chain.doCheckOut();
    if (payinfo) chain.openSettlement(payinfo);
    else void sum.followBill();
  }),

  /** Waits until everything that was just typed is on the bill. False when something could not be added. */
  async isAllEntered(): Promise<boolean> {
    const entered = await Promise.all([member.doInputSearch(), couponEntry.isDone(), cardEntry.isDone()]);
    await allSaved();
    return entered.every(Boolean);
  },

  releaseBill: (): Promise<boolean> => Pos.cancelPos(bill_id, null, depot_id),

  /** For the edition in which points pay a part of the tag price. */
  checkBillDxScore: async (): Promise<boolean> => true,

  /** A sale's lines were bound to the mall's activities in the cart. */
  async checkActivities(): Promise<boolean> {
    if (!isPresale) return true;
    const unbound = await findUnbound();
    return !!unbound && (!unbound.length || ((await askToBind(unbound)) && chain.checkActivities()));
  },

  /**
   * Locks the bill, has it calculated and checks the goods. If the sale can't go on, the bill is released again. Answers the data
   * for the payment.
   */
  async doCheckOut(): Promise<ServerRecord | undefined> {
    VekApiUI.loader.show();
    const asked = askRounding();
    if (!(await lockBill())) return undefined;
    const refused = await offers.caculatePayeeAmount();
    // The clerk removes the refused coupons. The bill is calculated anew when she tries again.
    if (refused?.length) return void (await coupons.validationErrorCoupons(refused));
    const delivery = refused && (await chain.isDeliverable());
    const rounding = delivery === true && (await readRounding(asked));
    if (rounding) return { ...chain.doGetPayInfos(), ...rounding };
    await chain.releaseBill();
    if (typeof delivery === 'string') void VekApiUI.alertPop(delivery);
    return undefined;
  },

  doGetPayInfos: (): ServerRecord => ({ BILL_CODE: bill_id }),

  /** Whether the goods and the earned gifts can be delivered. A text says what is missing; the caller shows it. */
  async isDeliverable(): Promise<boolean | string> {
    VekApiUI.loader.show();
    const stock = askStock();
    const giftdata = await ask('B9L1', '赠品验证失败');
    if (!giftdata) return false;
    if (!(number(giftdata, 'V_GIFTNUMS') > 0)) return chain.CheckOutStock(stock);
    // The stock is checked again, because the chosen gifts have to be there too.
    return (await chain.chooseGifts(giftdata)) && chain.CheckOutStock(askStock());
  },

  /** Has the clerk choose the gifts. If she gives them up, the checkout closes and she is back in the cart. */
  async chooseGifts(giftdata: ServerRecord): Promise<boolean> {
    const params = { giftdata, bill_id, department_id: depot_id };
    const answer = await askAndClose({
      url: `${mode.folder}/addShopGift`,
      name: 'addShopGift',
      eventName: 'onAddShopGift',
      params,
    });
    if (answer !== undefined && answer !== '1') device.windows.close();
    return answer === '1';
  },

  async CheckOutStock(asked: ReturnType<typeof askStock>): Promise<boolean | string> {
    VekApiUI.loader.show();
    const { success, msg, data } = await asked;
    if (!success) return msg;
    // 1: other stores send the goods, 2: these stores get them back.
    const shipping = number(data, 'ISOAGAN_SEND');
    if (shipping === 1 || shipping === 2) return chain.askForDelivery(shipping);
    if (!isReturn() && read('BILL_TYPE') !== '10') return true;
    const needsCode = await getSystemParameter('5075', depot_id, null, true);
    if (needsCode === undefined) return false;
    return !(Vek.getFloatValue(needsCode) > 0) || !!(await confirmBySms('shop_sms_refund_validation_', { op_type: '0' }));
  },

  async askForDelivery(isorgan_send: 1 | 2): Promise<boolean> {
    const name = 'shop_account_logistics';
    const params = {
      title: isorgan_send === 2 ? '退货数量确认' : isPresale ? '添加物流信息' : '物流信息',
      content: `${mode.folder}/${name}`,
      event_name: answerOf(name),
      ...ofBill(),
      isorgan_send,
      bill_vip_id: bound.id,
      ...(isPresale ? {} : { bill_info: header, saleDepot: device.page.params.saleDepot }),
    };
    const isDone = (await VekApiUI.ask({ url: 'base', name, inWindow: true, eventName: answerOf(name), params })) === true;
    if (isDone) device.windows.close(name);
    return isDone;
  },

  openSettlement(payinfo: ServerRecord) {
    const { fc_user, saleDepot } = device.page.params;
    VekApiUI.openWindow('base', 'account', {
      title: '结算',
      content: `${mode.folder}/shop_account`,
      payinfo,
      vip_id: bound.id,
      bill_id,
      department_id: depot_id,
      fc_user,
      ...(isPresale ? {} : { bill_info: header, saleDepot }),
      closeWin: device.page.window,
    });
  },
});
