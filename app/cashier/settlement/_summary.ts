import { $, definePage, Lang, Vek } from 'core';
import { draw, money } from 'kit';
import { isPresale } from '../_mode';
import { add, deduction, sumOf, toCollect, yuan } from '../_payTypes';
import { isReturn } from '../_sale';
import { pointsTerm } from './_cashOut';
import { missing, parts, payinfo, rounded } from './_split';

type Fact = [name: string, value: string | number];

const isGiven = ([, value]: Fact) => value !== '';

/** Shows these facts, without those that have no value. */
const showFacts = (place: string, facts: Fact[]): void =>
  void draw(
    place,
    'fact',
    facts.filter(isGiven).map(([name, value]) => ({ name, value })),
  );

/** What the customer pays now in all; below 0 he gets money back. In a presale a part may be left for later. */
function due(): number {
  const rest = isPresale ? 0 : missing();
  // The server has already rounded a refund. Rounding it down here could make it a coin larger.
  return add(toCollect(parts, payinfo), rest > 0 ? rounded(rest) : rest);
}

/** What the bill comes to. */
export const summary = definePage({
  showSums() {
    const { SSUMS, NUMS, XSUMS, YSUMS, PSUMS, PAYED, ZDSUMS, YHQSSUMS, DZQSSUMS, CZKSSUMS, JFDXSSUMS, VIPPURSESUMS } = payinfo;
    const received = sumOf(parts);
    const whole: Fact = [SSUMS < 0 ? '退货金额' : '应收', isPresale ? SSUMS : yuan(SSUMS)];
    const deductions: Fact[] = [
      [Lang.get('YOU_HUI_QUAN') ?? '优惠券', deduction(YHQSSUMS)],
      ['抵用券', deduction(DZQSSUMS)],
      ['储值卡', deduction(CZKSSUMS)],
      [`${pointsTerm()}抵现`, deduction(JFDXSSUMS)],
      ['会员钱包', deduction(VIPPURSESUMS)],
    ];
    const isReduced = deductions.some(isGiven);
    // The deductions tell how the large figure comes about.
    showFacts('.deductions', isReduced ? [whole, ...deductions] : []);
    // Only amounts with their currency have commas.
    showFacts('.sums', [
      ['吊牌金额', XSUMS],
      ['数量', Vek.getFloatValue(NUMS)],
      ['优惠', deduction(YSUMS)],
      ...(isReduced ? [] : [whole]),
      ['已收', isPresale ? PAYED : ''],
      ['最低应收', isPresale ? ZDSUMS : ''],
      ['应付', isPresale ? '' : yuan(PSUMS)],
      ['实收', received],
      ['找零', add(received, -SSUMS)],
    ]);
    const isRefund = due() < 0 || isReturn();
    $('.figure-name, .foot-text .text-3').text(isRefund ? '应退' : '待收');
    $('.paying > .list-title').text(isRefund ? '退款方式' : '收款方式');
    $('.sum, .foot-text .figure').text(money(Math.abs(due())));
    $('.foot-bar .primary').text(isReturn() ? '退款' : '结算');
    $('.gap')
      .toggleClass('dn', isPresale || !missing())
      .text(`还有${yuan(missing())}没有分配收款方式`);
  },
});
