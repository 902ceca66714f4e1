import { $, createRows, definePage, Lang, VekApiUI } from 'core';
import { isPresale } from '../_mode';
import { yuan } from '../_payTypes';
import { isReturn } from '../_sale';
import { missing, payinfo, toPay } from './_split';

/** What the bill comes to. */
export const summary = definePage({
  showSums() {
    const { SSUMS, NUMS, XSUMS, YSUMS, PAYED, ZDSUMS, YHQSSUMS, DZQSSUMS, CZKSSUMS, JFDXSSUMS, VIPPURSESUMS } = payinfo;
    const points = Lang.get('JI_FEN') ?? '积分';
    const facts: [name: string, amount: number][] = [
      ['吊牌价', YSUMS && XSUMS], ['优惠', -YSUMS], [Lang.get('YOU_HUI_QUAN') ?? '优惠券', -YHQSSUMS], ['抵用券', -DZQSSUMS], ['储值卡', -CZKSSUMS],
      [`${points}抵现`, -JFDXSSUMS], ['会员钱包', -VIPPURSESUMS],
    ];
    if (isPresale) facts.push(['已收', PAYED], ['最低应收', ZDSUMS]);
    const rows = facts.filter(([, amount]) => amount).map(([name, amount]) => ({ name, amount: yuan(amount) }));
    $('.figure-name').text(SSUMS < 0 ? '应退' : '应收');
    $('.sum').text(`￥${Math.abs(SSUMS)}`);
    $('.pieces').text(`商品 ${NUMS}件`);
    $('.facts').empty().append(createRows(VekApiUI.getTemplateByID('fact'), rows)).toggleClass('dn', !rows.length);

    $('.foot-text .text-3').text(toPay() < 0 ? '应退' : '待收');
    $('.foot-text .figure').text(`￥${Math.abs(toPay())}`);
    $('.foot-bar .primary').text(isReturn() ? '退款' : '结算');
    $('.gap').toggleClass('dn', isPresale || !missing()).text(`还有${yuan(missing())}没有收款方式`);
  },
});
