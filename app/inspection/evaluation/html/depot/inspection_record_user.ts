/*
 * Shows the reports of the inspector whose `user_id` the page was opened with, starting at the
 * month of `date` or, without one, of today. Her head is drawn from `_userInfo` without a request,
 * so its two figures are as fresh as the opener's.
 */
import { Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, number, text } from 'kit';
import { hourOf } from '../../../shared/hours';
import { createReportMonths, openReport } from '../../_months';

const { user_id, _userInfo, date } = device.page.params;

const months = createReportMonths({
  service: 'keloBrelService.serviceCkdepot.VqCheckDeportByUserIdQueryService',
  params: (end_date) => ({ user_id, end_date }),
  failure: '获取巡店报告记录失败',
  fields: (report) => ({ time: hourOf(text(report, 'end_date')) }),
  picksFirstDay: true,
});

/** One inspector's reports by month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw('.user', 'user', _userInfo, (user) => ({
      countdepot: number(user, 'COUNTDEPOT'),
      numdepot: number(user, 'NUMDEPOT'),
    }));
    void months.show(Dates.getDate(date) ?? new Date());
  },

  toInspectRecord: (report: ServerRecord) => openReport(report),
});
