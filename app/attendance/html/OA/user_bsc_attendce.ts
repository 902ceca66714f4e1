import { $, definePage, VekApiUI } from 'core';
import { draw, failureBlock, recordOf, request } from 'kit';
import { firstDate } from '../../_days';
import { createOfficeMonth } from '../../_officeMonth';
import { monthText } from '../../_officeRows';
import { officeService } from '../../_services';

const { user_id, user_name, user_img, office_id, office_name = '' } = device.page.params;
let latest = 0;

/** One person's month at an office. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.office-name').text(office_name);
    void createOfficeMonth(user_id, page.loadTotals).setDays(firstDate());
  },

  async loadTotals(query_date: string): Promise<void> {
    const turn = ++latest;
    // The figures of one month must not stand above another, so they are taken away first.
    const line = $('.totals').text('…');
    const { success, data } = await request(`${officeService}.QueryOfficeUserSignedMonTitleService`, {
      user_id,
      query_date,
      office_id,
    });
    if (turn !== latest) return;
    if (success) draw('.member', 'person', { user_name, user_img, totals: monthText(recordOf(data) ?? {}, ',') });
    else
      (line.length ? line : $('.member'))
        .empty()
        .append(failureBlock('load-more', { msg: '获取考勤统计失败' }, () => page.loadTotals(query_date)));
  },
});
