import { definePage, getSystemParameter, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { ask, refusalOf } from '../_checks';
import { callByCode, callCheckout, depot_id } from '../_sale';
import { confirmOffer } from './_later';

const noPromotion = -1;

/** False after a refusal, which is shown. */
function isDone(service: string, result: RequestResult, failure: string): boolean {
  if (!result.success) void VekApiUI.showToast(refusalOf(service, result, failure));
  return result.success;
}

/** What makes the bill cheaper. */
export const offers = definePage({
  /** The offer for a member's birthday, where there is one. Undefined after a failure, which is shown. */
  async findBirthdayOffer(): Promise<ServerRecord | undefined> {
    const found = await callCheckout('QueryVIPBirthdayPolicy', { p0742_id: noPromotion });
    return isDone('QueryVIPBirthdayPolicy', found, '验证生日优惠失败') ? found.data ?? {} : undefined;
  },

  /** False ends the checkout. */
  async offerBirthday(policy: ServerRecord): Promise<boolean> {
    if (!Vek.getVal(policy, 'blReturn', '1')) return true;
    const isAutomatic = await getSystemParameter('1101', depot_id);
    if (isAutomatic === undefined) return false;
    const question = { msg: '当前会员可以享受生日优惠，是否使用生日优惠？', cancelText: '不使用', sureText: '使用' };
    const isWanted = isAutomatic !== '0' || (await VekApiUI.confirmPop(question));
    if (!isWanted) return isWanted === false;
    const needsCode = await callByCode('BC85', { vip_id: policy.vip_id, p0755_id: 1042 });
    if (needsCode.unanswered) return isDone('BC85', needsCode, '');
    if (needsCode.success && !(await confirmOffer(policy))) return true;
    return isDone('UpdRetailTmpUseBirth', await callCheckout('UpdRetailTmpUseBirth', policy), '更新收银使用生日优惠失败');
  },

  /**
   * Has the server calculate the bill. Where promotions exclude each other the clerk chooses one, and it calculates anew.
   * Answers the coupons that it refuses; undefined after a failure, which is shown.
   */
  async calculate(p0742_id = 0): Promise<ServerRecord[] | undefined> {
    const { success, msg, data } = await callCheckout('CaclRetailTmp', { p0742_id, directcashier: 0 });
    if (!success) return void VekApiUI.showToast(msg || '计算收款信息失败');
    const promotions_id = Vek.getFloatValue(Vek.getVal(data, 'promotions_id', '1'));
    if (promotions_id <= 0) return Vek.getVal(data, 'errorcoupon', '1') ?? [];
    const promotions = await offers.findPromotions(promotions_id);
    if (!promotions) return undefined;
    // The server would say the same for ever.
    if (!promotions.length && p0742_id === noPromotion) return void VekApiUI.showToast('计算收款信息失败');
    return offers.calculate(promotions.length ? await offers.choosePromotion(promotions) : noPromotion);
  },

  /** Undefined after a failure, which is shown. */
  async findPromotions(promotions_id: number): Promise<ServerRecord[] | undefined> {
    const conflict = await ask('BA0P', '请求失败', { promotions_id });
    if (!conflict) return undefined;
    const list = Vek.getVal(conflict, 'V_LIST', '1');
    if (!list?.length) return [];
    const found = await ask('B8XH', '请求失败', { list, promotions_id, start: 0, end: 999 });
    return found && (Vek.getVal(found, 'data', '1') ?? []);
  },

  async choosePromotion(textData: ServerRecord[]): Promise<number> {
    const answer = await VekApiUI.showMiddleMenu<ServerRecord>({
      textTitle: '请选择促销活动', textData, valueName: 'P0742_ID', valueTextName: 'MODE_NAME',
    });
    return Vek.getFloatValue(Vek.getVal(answer?.value, 'P0742_ID', '1')) || noPromotion;
  },
});
