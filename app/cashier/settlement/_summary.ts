import { $, definePage, Lang, Vek } from 'core';
import { draw, figure } from 'kit';
import { isPresale } from '../_mode';
import { add, ordinaryOf, sumOf, toCollect, yuan } from '../_payTypes';
import { isReturn } from '../_sale';
import { pointsTerm } from './_cashOut';
import { missing, parts, payinfo, rounded } from './_split';

/** Rows without a value are left out. */
function showFacts(facts: [name: string, value: string | number][]): void {
  const rows = facts.filter(([, value]) => value !== '').map(([name, value]) => ({ name, value }));
  draw('.sums', 'fact', rows);
}

const amount = (value: number) => (isPresale ? value || '' : yuan(value));
const deduction = (value: number) => (isPresale ? value || '' : yuan(-value));

/** What the bill comes to. */
export const summary = definePage({
  showSums() {
    const { SSUMS, NUMS, XSUMS, YSUMS, PSUMS, PAYED, ZDSUMS, YHQSSUMS, DZQSSUMS, CZKSSUMS, JFDXSSUMS, VIPPURSESUMS } = payinfo;
    const received = sumOf(parts);
    const open = toCollect(parts, payinfo);
    showFacts([
      ['吊牌金额', figure(XSUMS)],
      ['数量', Vek.getFloatValue(NUMS)],
      ['优惠', deduction(YSUMS)],
      ['应收', amount(SSUMS)],
      ['已收', isPresale ? PAYED : ''],
      ['最低应收', isPresale ? ZDSUMS : ''],
      [Lang.get('YOU_HUI_QUAN') ?? '优惠券', deduction(YHQSSUMS)],
      ['抵用券', deduction(DZQSSUMS)],
      ['储值卡', deduction(CZKSSUMS)],
      [`${pointsTerm()}抵现`, deduction(JFDXSSUMS)],
      ['会员钱包', deduction(VIPPURSESUMS)],
      ['应付', isPresale ? '' : yuan(PSUMS)],
      ['实收', figure(received)],
      ['找零', figure(add(received, -SSUMS))],
    ]);
    $('.figure-name').text(SSUMS < 0 ? '应退' : '应收');
    // A refund is rounded by the server's split: rounding down a negative amount here could make it a coin more.
    const whole = SSUMS < 0 && !missing() ? add(PSUMS, received, -sumOf(ordinaryOf(parts))) : rounded(SSUMS);
    $('.sum').text(`¥${figure(Math.abs(whole))}`);
    $('.foot-text .text-3').text(open < 0 || isReturn() ? '应退' : '待收');
    $('.foot-text .figure').text(`¥${figure(Math.abs(open))}`);
    $('.foot-bar .primary').text(isReturn() ? '退款' : '结算');
    $('.gap')
      .toggleClass('dn', isPresale || !missing())
      .text(`还有${yuan(missing())}没有分配收款方式`);
  },
});
