/*
 * Lists the user's gold entries, ten to a page. The balance above them isn't queried here but
 * comes with the window's params. A gain of 5 shows as "+5" with the look "gold"; a loss keeps its
 * own minus sign and gets no look.
 */
import { $, definePage, VekApi, VekApiUI } from 'core';
import { list, number, shortTime, text } from 'kit';

/** All gold that the user has earned and spent, the newest first. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.balance').text(device.page.params.nums ?? '');
    list({
      service: 'MiraBrelService.user_extend.QueryRewardLogUserService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, userId: VekApi.getLoginUser().USERID }),
      fields(entry) {
        const change = number(entry, 'change_sum', 0);
        return {
          change: change > 0 ? `+${change}` : change,
          look: change > 0 ? 'gold' : '',
          create_date: shortTime(text(entry, 'create_date')),
        };
      },
    });
  },
});
