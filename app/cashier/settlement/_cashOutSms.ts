import { recordOf, Vek, VekApiUI } from 'core';
import { request, text } from 'kit';
import { callByCode } from '../_sale';
import { pointsTerm } from './_cashOut';
import { askPopUp } from './_popUps';

export type Exchange = { scheme_id: string } | { sums: string; userscore: string };

const { bill_id, depot_id, info, bill_info } = device.page.params;
const member = Vek.getJson(info || bill_info);

/** The operation "points cashed out at the settlement", among those that a member may have to confirm. */
const p0755_id = 1013;

/** The amount and the points that the SMS tells the member, or why they are not known. */
async function figuresOf(exchange: Exchange): Promise<[amount: string, points: string] | string> {
  if ('sums' in exchange) return [exchange.sums, exchange.userscore];
  const { status, msg, data } = await callByCode('BA8C', exchange);
  if (!(Number(status) > 0)) return msg || `获取${pointsTerm()}方案兑现信息失败`;
  return [text(recordOf(data), 'SCHEME_SUMS'), text(recordOf(data), 'SCHEME_SCORE')];
}

/** True when the points may be spent, false when the clerk gave up waiting for the member's code; else what went wrong. */
export async function toValidateSms(exchange: Exchange): Promise<boolean | string> {
  const vip_id = text(member, 'VIP_ID');
  VekApiUI.loader.show();
  const needed = await request('BC85', { depot_id, bill_id, vip_id, p0755_id });
  if (needed.unanswered) return needed.msg || '没有收到答复，请重试';
  if (!needed.success) return true;

  const card = await request('B6T9', { depot_id, bill_id, card_id: text(member, 'VIPCARD_ID') });
  if (card.unanswered && card.msg) return card.msg;
  const vip_mobile = card.success ? text(recordOf(card.data), 'VIP_MOBILE') : '';
  if (!Vek.isNumber(vip_mobile)) return 'VIP手机号不存在，无法发送短信验证！';

  const figures = await figuresOf(exchange);
  if (typeof figures === 'string') return figures;
  const [amount, points] = figures;
  if (!Vek.isNumber(amount) || !Vek.isNumber(points))
    return `无效的兑现金额（${amount}）或无效的兑现${pointsTerm()}（${points}）`;

  const made = await request('miraBillsSmsService.sms.CreateChkCode', { v1: { mobile_number: vip_mobile } });
  if (!made.success) return made.msg || '生成短信验证码失败';
  const params = { depot_id, bill_id, vip_id, vip_mobile, exsums: Number(amount), exscore: Number(points) };
  return (await askPopUp('vip_score_exchange_sms', params)) === true;
}
