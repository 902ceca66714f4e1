/*
 * Shows one top-up by the id in the page parameters, with its sums and time made readable.
 */
import { definePage, VekApiUI } from 'core';
import { money, record, text, timeOf } from 'kit';
import { changeOf } from '../../../_rows';

/** One top-up of a wallet. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({
      service: 'MiraBrelService.vip_purse.QueryVipPurseChargeDetailService',
      query: { p1060_id: device.page.params.p1060_id },
      // The formatted values are added to those of `changeOf`, which works on the raw record and
      // needs the sign of the amount.
      fields: (topUp) => ({
        ...changeOf(topUp),
        purse_date: timeOf(text(topUp, 'purse_date')),
        pay_sum: money(text(topUp, 'pay_sum')),
        reward_sum: money(text(topUp, 'reward_sum')),
        vip_purse: money(text(topUp, 'vip_purse')),
      }),
    });
  },
});
