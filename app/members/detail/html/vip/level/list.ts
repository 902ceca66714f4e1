/*
 * Lists the changes of a member's card, fifteen to a page. Each request carries the member's id,
 * and each row gets its score as a figure and its date as a day.
 */
import { definePage, VekApiUI } from 'core';
import { figure, list, number } from 'kit';
import { dayOf } from '../../../_figures';
import { vip_id } from '../../../_member';

/** The cards that a member has held. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: 'MiraBrelService.Vip.QueryVipCardTypeChangeService',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, vip_id }),
      fields: (change) => ({ vip_score: figure(number(change, 'vip_score')), op_date: dayOf(change, 'op_date') }),
    });
  },
});
