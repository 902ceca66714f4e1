import { definePage, getSystemParameter, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { flag, number, rowsOf, text } from 'kit';
import { ask, passes, refusalOf } from '../_checks';
import { callByCode, callCheckout, depot_id, ofBill } from '../_sale';
import { confirmBySms } from './_sms';

const noPromotion = -1;

/** The birthday discount and the promotions. */
export const offers = definePage({
  findBirthdayOffer: (): Promise<RequestResult> => callCheckout('QueryVIPBirthdayPolicy', { ...ofBill(), p0742_id: noPromotion }),

  /** Gives the member her birthday discount if there is one and she wants it. False stops the checkout. */
  async offerBirthday(): Promise<boolean> {
    const found = await offers.findBirthdayOffer();
    if (!passes(refusalOf('QueryVIPBirthdayPolicy', found, '验证生日优惠失败'))) return false;
    const policy: ServerRecord = found.data;
    if (!flag(policy, 'blReturn')) return true;
    const isWanted = await offers.isOfferWanted(policy);
    if (!isWanted) return isWanted === false;
    VekApiUI.loader.show();
    const applied = await callCheckout('UpdRetailTmpUseBirth', { ...ofBill(), ...policy });
    return passes(refusalOf('UpdRetailTmpUseBirth', applied, '更新收银使用生日优惠失败'));
  },

  /** Whether the member gets her birthday discount. Undefined if that can't be found out, or if the clerk gives up. */
  async isOfferWanted(policy: ServerRecord): Promise<boolean | undefined> {
    const isAutomatic = await getSystemParameter('1101', depot_id, null, true);
    if (isAutomatic !== '0') return isAutomatic === undefined ? undefined : true;
    const isWanted = await VekApiUI.confirmPop({
      msg: '当前会员可以享受生日优惠，是否使用生日优惠？',
      cancelText: '不使用',
      sureText: '使用',
    });
    if (!isWanted) return isWanted;
    VekApiUI.loader.show();
    const [vip_id, mobile] = [text(policy, 'vip_id'), text(policy, 'vip_mobile')];
    const { status, msg, unanswered } = await callByCode('BC85', { depot_id, vip_id, p0755_id: 1042 });
    if (unanswered) return void VekApiUI.showToast(msg);
    const needsCode = Number(status) >= 1;
    return !needsCode || (Boolean(mobile) && confirmBySms('shop_sms_vip_validation_', { op_type: '1', vip_id, mobile }));
  },

  /**
   * Has the server calculate the bill. If promotions exclude each other, the clerk chooses one and the bill is calculated anew.
   * Answers the coupons that the server refuses; undefined after a failure, which is shown.
   */
  async caculatePayeeAmount(p0742_id = 0): Promise<ServerRecord[] | undefined> {
    VekApiUI.loader.show();
    const { success, msg, data } = await callCheckout('CaclRetailTmp', { ...ofBill(), p0742_id, directcashier: 0 });
    if (!success) return void VekApiUI.showToast(msg || '计算收款信息失败');
    const promotions_id = number(data, 'promotions_id');
    const refused = Vek.getVal(data, 'errorcoupon', '1');
    if (promotions_id <= 0) return Array.isArray(refused) ? refused : [];
    const promotions = await offers.findPromotions(promotions_id);
    if (!promotions) return undefined;
    // Another try would get the same answer, for ever.
    if (!promotions.length && p0742_id === noPromotion) return void VekApiUI.showToast('计算收款信息失败');
    return offers.caculatePayeeAmount(promotions.length ? await offers.choosePromotion(promotions) : noPromotion);
  },

  /** The promotions that exclude each other. Undefined after a failure, which is shown. */
  async findPromotions(promotions_id: number): Promise<ServerRecord[] | undefined> {
    const conflict = await ask('BA0P', '请求失败', { promotions_id });
    if (!conflict) return undefined;
    const list = Vek.getVal(conflict, 'V_LIST', '1');
    // The list may be an array, a text or a number, and is sent back as it came.
    if (!String(list ?? '')) return [];
    const found = await ask('B8XH', '请求失败', { list, promotions_id, start: 0, end: 999 });
    return found && rowsOf(found);
  },

  async choosePromotion(textData: ServerRecord[]): Promise<number> {
    const answer = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: '请选择促销活动',
      textData,
      valueName: 'P0742_ID',
      valueTextName: 'MODE_NAME',
    });
    return number(answer?.value, 'P0742_ID') || noPromotion;
  },
});
