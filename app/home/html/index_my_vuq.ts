import { $, basePage, changePage, getCommonNumber } from 'core';
import type { page } from './index_my';
import type { figures } from '../_figures';

/** In this edition a swipe over the sales changes the period too, and large sums are told in 万. */
const base = basePage<typeof page & typeof figures>();

changePage<typeof base>({
  ready() {
    base.ready();
    const card = $('[part="figures"]');
    const choose = (beside: 'next' | 'prev') => () => {
      const [tab] = card.find('.common-tab.active')[beside]().toArray();
      if (tab) base.choosePeriod(undefined, tab);
    };
    card.myGesture({ onLeft: choose('next'), onRight: choose('prev') });
  },

  money: (value) => String(getCommonNumber(value, '', 0, '2', 1, true)),
});
