import { definePage, getSystemParameter, oneAtATime, Vek, VekApi, VekApiUI } from 'core';
import { ask } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, depot_id, header, isReturn, read } from '../_sale';
import { checking } from './_checks';
import { addGifts, askForDelivery, bindActivities, completeBill, confirmReturn, removeCoupons } from './_later';
import { bound, member } from './_member';
import { offers } from './_offers';

const { Pos } = VekApi;

/** How the store rounds what it receives; undefined after a failure, which is shown. */
async function readRounding(): Promise<{ _5012_: string; _5013_: string } | undefined> {
  const failed: string[] = [];
  const setting = (code: string, failure: string) => getSystemParameter(code, depot_id, null, () => failed.push(failure));
  const [rounding = '', decimals = ''] = await Promise.all([
    setting('5012', '获取收款金额四舍五入类型设置失败'), setting('5013', '获取收款金额小数位数设置失败'),
  ]);
  if (!failed.length) return { _5012_: rounding, _5013_: decimals };
  void VekApiUI.showToast(failed[0]!);
  return undefined;
}

/** The way from the checkout to the payment. A step that answers false has said why, and the bill stays as it is. */
export const chain = definePage({
  onNext: oneAtATime(async () => {
    VekApiUI.loader.show();
    if ((await member.bindTyped()) && (await completeBill()) && (await chain.isReady())) await chain.lockBill();
  }),

  async isReady(): Promise<boolean> {
    const [isSellable, birthday] = await Promise.all([checking.isSellable(), offers.findBirthdayOffer()]);
    return isSellable && !!birthday && (await chain.checkActivities()) && offers.offerBirthday(birthday);
  },

  /** The mall's activities change prices, so they come before the server calculates. */
  async checkActivities(): Promise<boolean> {
    if (!isPresale) return true;
    const lines = await ask('BAQ0', '验证需绑定商场活动货品失败');
    return !!lines && (!lines.length || bindActivities(lines));
  },

  /** From here on nobody else can change the bill, unless the sale goes no further. */
  async lockBill() {
    if (!(await Pos.openPos(bill_id, null, depot_id))) return;
    const [isFine, rounding] = await Promise.all([chain.completeSale(), readRounding()]);
    if (isFine && rounding) chain.openSettlement({ BILL_CODE: bill_id, ...rounding });
    else await Pos.cancelPos(bill_id, null, depot_id);
  },

  async completeSale(): Promise<boolean> {
    const refused = await offers.calculate();
    if (!refused || (refused.length > 0 && !(await removeCoupons(refused)))) return false;
    return (await chain.checkGifts()) && chain.checkStock();
  },

  async checkGifts(): Promise<boolean> {
    const allowance = await ask('B9L1', '赠品验证失败');
    return !!allowance && (!(Vek.getFloatValue(Vek.getVal(allowance, 'V_GIFTNUMS', '1')) > 0) || addGifts(allowance));
  },

  async checkStock(): Promise<boolean> {
    const { success, msg, data } = await Pos.checkOutStockJava(bill_id, null, depot_id);
    if (!success) {
      void VekApiUI.alertPop(msg);
      return false;
    }
    // 1: other stores send the goods, 2: they get them back.
    if (Vek.getFloatValue(Vek.getVal(data, 'ISOAGAN_SEND', true))) return askForDelivery(data);
    if (!isReturn() && read('BILL_TYPE') !== '10') return true;
    const needsCode = await getSystemParameter('5075', depot_id);
    return needsCode !== undefined && (!(Vek.getFloatValue(needsCode) > 0) || confirmReturn());
  },

  openSettlement(payinfo: object) {
    const { fc_user, saleDepot, makeup } = device.page.params;
    VekApiUI.openWindow('base', 'account', {
      title: '结算', content: `${mode.folder}/shop_account`, payinfo, vip_id: bound.id, bill_id, department_id: depot_id, fc_user, makeup,
      ...(isPresale ? {} : { bill_info: header, saleDepot }),
      closeWin: device.page.window,
    });
  },
});
