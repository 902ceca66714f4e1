import { answer } from '../../runtime/callbacks';
import type { RequestResult } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { ask } from '../../ui/ask';
import { thisPage } from '../../ui/events';
import { VekApiUI } from '../../ui/VekApiUI';

interface GoldClaim {
  /** What was done: 1006 read a notice, 1007 enrolled members, 1008 took members over, 1009 tagged a member, … */
  type: string | number;
  sub_type?: string | number;
  /** The article or member it was done for. */
  ref_id?: string;
  /** False: what was earned isn't shown. */
  showPopWin?: boolean;
}

/** Shows over the whole window what the user has earned, and ends when he has seen it. Pages that show his gold read it anew. */
export function showGoldAward(earned: string | number, page = 'html/common/gold_award'): Promise<unknown> {
  VekApiUI.sendEvent('backGole');
  const name = `${thisPage().wName}_${page.split('/').at(-1)}`;
  return ask({ url: page, name, params: { data: earned, eventName: `${name}_eventName_${Date.now()}` } });
}

/**
 * Claims the gold for something that the user did, and shows what was earned. With a callback a refusal stays silent:
 * most claims are made on the side, and the reward may have been taken before.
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
