import { $, definePage, Vek } from 'core';
import { latest, money, number, text } from 'kit';
import { readLines } from '../_sale';
import { goodsOf } from '../_seenBill';

const readLatest = latest(readLines);

/** The goods whose amount the clerk has seen; undefined before she has seen one. */
export let seenGoods: string | undefined;

/** What the bill comes to, before coupons and cards pay their part. */
export const sum = definePage({
  /** Shows the bill's amount. Without an amount the page shows that it is unknown. */
  showSum(amount?: number) {
    const isRefund = amount !== undefined && amount < 0;
    $('.foot-text .figure').text(money(amount && Math.abs(amount)));
    if (amount === undefined) return;
    $('.foot-text .text-3').text(isRefund ? '应退' : '应收');
    $('[tap="onNext"]').text(isRefund ? '去退款' : '去收款');
  },

  /** Works out the amount anew, because a member's discount, an offer or a promotion may have changed the prices. */
  async followBill() {
    const lines = await readLatest();
    if (!lines) return;
    if (typeof lines === 'string') return sum.showSum();
    seenGoods = goodsOf(lines);
    const amounts = lines.map((line) => Number(text(line, 'BILLSUB_SPRICE')) * number(line, 'BILLSUB_NUMS'));
    sum.showSum(Vek.getFloatValue(amounts.reduce((all, amount) => all + amount, 0)));
  },
});
