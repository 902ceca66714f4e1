/*
 * Offers the member's points and wallet as ways to pay, and opens the pop-up in which the amount
 * is booked. Conditions that need no request are checked first, then the server is asked for rules
 * or balance, and a refusal is shown as a toast. The pop-up does the booking itself; the
 * settlement only refreshes once it has answered.
 */
import { $, definePage, recordOf, Vek, VekApi, VekApiUI } from 'core';
import { draw, figure, number, oneAtATime, request } from 'kit';
import { isPresale } from '../_mode';
import { add, deduction, type Part } from '../_payTypes';
import { bill_id, depot_id, header, isReturn, ofBill, read } from '../_sale';
import { exchangeInfo, type PointsExchangeInfo, pointsTerm } from './_cashOut';
import { askPopUp } from './_popUps';
import { nothingLeft, parts, payinfo, rounded } from './_split';

const tell = (message: string) => void VekApiUI.showToast(message);
const hasMember = () => Number(read('VIP_ID')) > 0;

/** The row with which a pay type of the member's is offered, if she has something to pay with in this way. */
function entryOf({ code, amount }: Part) {
  // A return lists only what already carries an amount, and its rows can't be tapped.
  if (!amount && isReturn()) return [];
  const points = number(header, 'VIP_SCORE');
  const sum = deduction(amount);
  if (code === 'VIPPURSE' && hasMember()) return { icon: 'wallet', name: '会员钱包', note: '', sum, tap: 'toVipPursePay' };
  // A presale hides the row only at exactly 0 points; elsewhere a negative score hides it too.
  if (code !== 'SCORE' || (isPresale ? points === 0 : points <= 0)) return [];
  const note = isPresale ? '预售不可用' : `${figure(points)}${pointsTerm()}`;
  return { icon: 'points', name: `${pointsTerm()}抵现`, note, sum, tap: 'onPointsTapped' };
}

async function payIn(page: string, params: object): Promise<void> {
  // `false` counts as an answer: `giveUp` sends it after a failed booking, when the split here may
  // be out of date. Only `undefined` skips the refresh.
  if ((await askPopUp(page, { bill_id, depot_id, ...params })) !== undefined) await Vek.eval('refresh')();
}

/** The bill's member pays with what she has: her points, her wallet. */
export const member = definePage({
  showEntries() {
    const entries = parts.flatMap(entryOf);
    draw('.entries', 'entry', entries, ({ tap }) => ({ tap: isReturn() ? '' : tap }));
    $('.entries').toggleClass('dn', !entries.length);
  },

  /** The clerk chooses the kind of exchange in the pop-up. */
  onPointsTapped: oneAtATime((): Promise<void> => member.toVipScoreExchange('')),

  /** `exchange_type`: "0" by ratio, "1" by scheme. */
  async toVipScoreExchange(exchange_type: string): Promise<void> {
    if (isPresale) return;
    if (!(payinfo.PSUMS > 0)) return tell('应付金额必须大于0');
    if (!read('VIP_ID')) return tell('获取单据会员失败');
    if (number(header, 'VIP_SCORE') <= 0) return tell(`当前会员暂无可用${pointsTerm()}`);
    // The ratio's rules are read for every type but "1"; a scheme opens the pop-up with `info`
    // undefined. A string is the reason for a refusal.
    const info = exchange_type === '1' ? undefined : await member.readExchangeInfo();
    if (typeof info === 'string') return tell(info);
    await payIn('vip_score_exchange', { info, bill_info: header, exchange_type });
  },

  async readExchangeInfo(): Promise<PointsExchangeInfo | string> {
    VekApiUI.loader.show();
    const { success, msg, data } = await request('B6W1', ofBill());
    if (!success) return msg || `获取${pointsTerm()}兑现配置信息失败`;
    // Points already on the bill are added back, or the limit would shrink at each reopening. With
    // 80 due and 20 paid in points, a `PERCENT` of 50 allows 50 yuan, not 40.
    return exchangeInfo(bill_id, header, recordOf(data), add(payinfo.PSUMS, payinfo.JFDXSSUMS));
  },

  toVipPursePay: oneAtATime(async () => {
    if (!hasMember()) return tell('单据尚未录入会员信息');
    // The wallet's own amount is added back, so a bill that it pays in full can still be opened to
    // change it.
    if (add(payinfo.PSUMS, rounded(payinfo.VIPPURSESUMS)) <= 0) return;
    // The wallet can only take over what the main pay type has.
    if (!payinfo.VIPPURSESUMS && !(payinfo._d_pay_sums > 0)) return tell(nothingLeft);
    VekApiUI.loader.show();
    const { success, msg, data: vip_info } = await VekApi.Pos.getVipInfoByVipId(read('VIP_ID'));
    if (!success) return tell(msg);
    const balance = number(vip_info, 'VIP_PURSE');
    if (balance <= 0) return tell(`会员钱包无可用余额【当前余额为${balance}】，请先充值`);
    await payIn('vip_purse_pay', { payinfo, vip_info });
  }),
});
