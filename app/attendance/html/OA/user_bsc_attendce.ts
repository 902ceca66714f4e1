/*
 * Shows the calendar of the person named in the page's parameters, with his totals above it. The
 * calendar gets `loadTotals` as a callback, so the totals are loaded for the date it passes on.
 */
import { $, definePage, VekApiUI } from 'core';
import { draw, failureBlock, latest, recordOf, request } from 'kit';
import { firstDate } from '../../_days';
import { createOfficeMonth } from '../../_officeMonth';
import { monthText } from '../../_officeRows';
import { officeService } from '../../_services';

const { user_id, user_name, user_img, office_id, office_name = '' } = device.page.params;
const requestLatest = latest(request);

/** One person's month at an office. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.office-name').text(office_name);
    void createOfficeMonth(user_id, page.loadTotals).setDays(firstDate());
  },

  async loadTotals(query_date: string): Promise<void> {
    // The figures of one month must not stand above another, so they are taken away first.
    const line = $('.totals').text('…');
    const query = { user_id, query_date, office_id };
    const result = await requestLatest(`${officeService}.QueryOfficeUserSignedMonTitleService`, query);
    // Without a result nothing is drawn, and the line is left for another call to fill.
    if (!result) return;
    // Drawing replaces the whole block, its totals line included. If that line wasn't there at the
    // start, a failure goes into the block itself.
    if (result.success) draw('.member', 'person', { user_name, user_img, totals: monthText(recordOf(result.data) ?? {}, ',') });
    else
      (line.length ? line : $('.member'))
        .empty()
        .append(failureBlock('load-more', { msg: '获取考勤统计失败' }, () => page.loadTotals(query_date)));
  },
});
