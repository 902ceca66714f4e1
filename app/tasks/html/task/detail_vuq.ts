import { $, basePage, changePage } from 'core';
import '../../_withoutDealers';
import type { page } from './detail';

const base = basePage<typeof page>();

/** In this edition a tap on a store or a clerk leads straight to the members. */
changePage<typeof page>({
  openUnit(unit, row) {
    $('.common-list-item.active').removeClass('active');
    $(row).addClass('active');
    base.openUnit(unit, row);
  },

  openNext: (window, next) => base.openMembers(window, '维护情况', { ...next, query_type: '1' }),
});
