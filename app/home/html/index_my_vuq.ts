import { $, basePage, changePage, definePage, getCommonNumber, Vek } from 'core';
import { text } from 'kit';
import type { page } from './index_my';
import type { figures } from '../_figures';

const base = basePage<typeof page & typeof figures>();

/** An amount in whole yuan, rounded up. Large amounts are given in 万. */
const amount = (value: unknown, unit = '') => String(getCommonNumber(value, unit, 0, '2', 1, true));

function choose(beside: 'next' | 'prev'): void {
  const [indicator] = $('.tab-indicator.active')[beside]().toArray();
  if (indicator) base.onDateTabClick(undefined, indicator);
}

const swipes = definePage({
  toNextTab: () => choose('next'),
  toPrevTab: () => choose('prev'),
});

/** In this edition a swipe over the sales changes the period too. The difference from the target is given in yuan. */
changePage<typeof base>({
  ready() {
    base.ready();
    $('.sales-con')
      .myGesture({ onLeft: swipes.toNextTab, onRight: swipes.toPrevTab })
      .find('.common-tab')
      .append('<span class="tab-end">业绩</span>');
  },

  getSalesInfo() {
    const drawing = base.getSalesInfo();
    $('.sale-title').text($('.tab-indicator.active').attr('aria-label') ?? '');
    return drawing;
  },

  figureOf(row) {
    const [sold, target] = [text(row, 'bill_ssum'), text(row, 'plan_sums')];
    const differ = Vek.getFloatValue(Vek.getFloatValue(sold) - Vek.getFloatValue(target));
    return {
      ...base.figureOf(row),
      hasTarget: true,
      sold: amount(sold),
      target: `目标 ${amount(target, '元')}`,
      gap: `差额 ${amount(differ, '元')}`,
    };
  },
});
