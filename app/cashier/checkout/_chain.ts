import { definePage, getSystemParameter, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { number, oneAtATime } from 'kit';
import { ask, passes } from '../_checks';
import { isPresale, mode } from '../_mode';
import { bill_id, depot_id, header, isReturn, read } from '../_sale';
import { checking } from './_checks';
import { addGifts, askForDelivery, bindActivities, completeBill, confirmReturn, removeCoupons, saveCoupons } from './_later';
import { bound, member } from './_member';
import { offers } from './_offers';

const { Pos } = VekApi;

/** How the store rounds what it receives; undefined after a failure, which is shown. */
async function readRounding(): Promise<{ _5012_?: string; _5013_?: string } | undefined> {
  const [_5012_, _5013_] = await Promise.all(['5012', '5013'].map((code) => getSystemParameter(code, depot_id, null, () => {})));
  const isRead = passes(
    _5012_ === undefined ? '获取收款金额四舍五入类型设置失败' : '',
    _5013_ === undefined ? '获取收款金额小数位数设置失败' : '',
  );
  return isRead ? { _5012_, _5013_ } : undefined;
}

/** The way from the checkout to the payment. A step that answers false has said why, and the bill stays as it is. */
export const chain = definePage({
  onNext: oneAtATime(async () => {
    const steps = [
      member.doInputSearch,
      checking.isOpen,
      chain.releaseBill,
      completeBill,
      chain.checkBillDxScore,
      saveCoupons,
      chain.isReady,
    ];
    VekApiUI.loader.show();
    for (const step of steps) if (!(await step())) return;
    const payinfo = await chain.doCheckOut();
    if (payinfo) chain.openSettlement(payinfo);
  }),

  releaseBill: async (): Promise<boolean> => !isPresale || Pos.cancelPos(bill_id, null, depot_id),

  /** For the edition in which points pay a part of the tag price. */
  checkBillDxScore: async (): Promise<boolean> => true,

  async isReady(): Promise<boolean> {
    const birthday = offers.findBirthdayOffer();
    return (await checking.isSellable()) && (await chain.checkActivities()) && offers.offerBirthday(await birthday);
  },

  /** The mall's activities change prices, so they come before the server calculates. */
  async checkActivities(): Promise<boolean> {
    if (!isPresale) return true;
    const lines = await ask('BAQ0', '验证需绑定商场活动货品失败');
    return !!lines && (!lines.length || bindActivities(lines));
  },

  /** From here on nobody else can change the bill, unless the sale goes no further. Answers what the payment is told. */
  async doCheckOut(): Promise<ServerRecord | undefined> {
    VekApiUI.loader.show();
    if (!(await Pos.openPos(bill_id, null, depot_id))) return undefined;
    const [isFine, rounding] = await Promise.all([chain.completeSale(), readRounding()]);
    if (isFine && rounding) return { ...chain.doGetPayInfos(), ...rounding };
    await Pos.cancelPos(bill_id, null, depot_id);
    return undefined;
  },

  doGetPayInfos: (): ServerRecord => ({ BILL_CODE: bill_id }),

  async completeSale(): Promise<boolean> {
    const refused = await offers.caculatePayeeAmount();
    if (!refused || (refused.length > 0 && !(await removeCoupons(refused)))) return false;
    return (await chain.checkGifts()) && chain.CheckOutStock();
  },

  async checkGifts(): Promise<boolean> {
    const allowance = await ask('B9L1', '赠品验证失败');
    return !!allowance && (!(number(allowance, 'V_GIFTNUMS') > 0) || addGifts(allowance));
  },

  async CheckOutStock(): Promise<boolean> {
    const { success, msg, data } = await Pos.checkOutStockJava(bill_id, null, depot_id);
    if (!success) {
      void VekApiUI.alertPop(msg);
      return false;
    }
    // 1: other stores send the goods, 2: they get them back.
    if (number(data, 'ISOAGAN_SEND')) return askForDelivery(data);
    if (!isReturn() && read('BILL_TYPE') !== '10') return true;
    const needsCode = await getSystemParameter('5075', depot_id);
    return needsCode !== undefined && (!(Vek.getFloatValue(needsCode) > 0) || confirmReturn());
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
