/*
 * Lists the reports about the logged-in user's store, ten to a page, narrowed by period and search
 * text. `periodTabs` is set up before the list, whose query sends the start and end of the period.
 */
import { Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, number, text } from 'kit';
import { periodTabs } from '../../../../store_ops/shared/periods';
import { openReport } from '../../../shared/records';

const { DEPARTID: department_id } = VekApi.getLoginUser();

/**
 * A day of the current year reads 05-03, one of another year 2023-05-03, and a date that can't be
 * read gives an empty string.
 */
function dayIn(report: ServerRecord): string {
  const date = Dates.getDate(text(report, 'REPORT_DATE'));
  return date ? Dates.format(date, Dates.isCurYear(date, new Date()) ? 'MM-dd' : 'yyyy-MM-dd') : '';
}

/** The reports of inspectors about the user's own store. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    periodTabs({ first: '2' });
    list({
      service: 'MiraBrelService.checkDepot.QueryCheckDepotReportByClerkService',
      pageSize: 10,
      query: ({ page: pageIndex, size: pageSize, search, dates }) => ({
        pageIndex,
        pageSize,
        department_id,
        search: search.trim(),
        beg_date: dates.start,
        end_date: dates.end,
      }),
      fields(report) {
        // A count of 2 reads 整改2项, while 0 gives an empty string and so no label.
        const toMend = number(report, 'rechCount');
        return {
          day: dayIn(report),
          score: number(report, 'SCORE'),
          full: number(report, 'TOTAL_SCORE'),
          toMend: toMend > 0 ? `整改${toMend}项` : '',
        };
      },
    });
  },

  onReportDetails: (report: ServerRecord) => openReport(text(report, 'REPORT_ID'), '巡店报告详情'),
});
