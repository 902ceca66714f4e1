import { answer } from '../../runtime/callbacks';
import type { RequestResult } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { thisPage } from '../../ui/events';
import { VekApiUI } from '../../ui/VekApiUI';

interface GoldClaim {
  /** What the user did: 1006 read a notice, 1007 enrolled members, 1008 took members over, 1009 tagged a member, … */
  type: string | number;
  sub_type?: string | number;
  /** The id of the article or member concerned. */
  ref_id?: string;
  /** False: the earned gold isn't shown to the user. */
  showPopWin?: boolean;
}

/**
 * Shows the gold that the user has earned over the whole window. The promise settles when the user has closed that
 * page. Pages that show the user's gold read it anew.
 */
export function showGoldAward(earned: string | number, page = 'html/common/gold_award'): Promise<unknown> {
  VekApiUI.sendEvent('backGole');
  const name = `${thisPage().wName}_${page.split('/').at(-1)}`;
  return ask({ url: page, name, params: { data: earned, eventName: `${name}_eventName_${Date.now()}` } });
}

/**
 * Claims gold for something that the user did, and shows how much was earned. With a callback a refusal isn't shown:
 * most claims run in the background, and the user may have had this reward before.
 */
export async function getGoldreward(
  fields: GoldClaim,
  callback?: ((isEarned: boolean, result: RequestResult) => unknown) | null,
): Promise<RequestResult> {
  const { showPopWin = true, ...claim } = fields;
  if (!claim.type) {
    const refusal = { success: false, msg: '参数type不能为空', data: undefined };
    answer(callback, false, refusal);
    return refusal;
  }
  const request = VekApi.extend({ method_type: 'POST', ref_id: '', sub_type: '' }, claim);
  const result = await VekApi.microservice('mira-service-mobile/api/mobile/getgoldreward/get', request);
  const remind = VekApi.getVal(VekApi.getJson(result.data), 'remind', '1');
  if (result.success && remind && showPopWin === true) void showGoldAward(remind);
  if (callback || result.success) answer(callback, result.success, result);
  else showRefusal(result.msg);
  return result;
}

function showRefusal(msg: string): void {
  const repeated = '已领取过奖励，无法再次领取';
  void VekApiUI.showToast(msg.includes(repeated) ? repeated : msg || '领取金币失败');
}
