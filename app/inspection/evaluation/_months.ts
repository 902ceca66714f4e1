// A calendar of evaluated visits. A month's reply brings all its reports along, so each month is asked for once. The page
// holds `<div class="calendar"></div>`, `<div class="day-name"></div>` and `<div class="records"></div>` with the template
// `report`; its style sheet imports `_months.css`.
import { $, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { dayOf, draw, onDoubt, onPull, rowsOf, text, worded } from 'kit';
import { createRecordCalendar, type RecordCalendar } from '../shared/recordCalendar';
import { rememberReplies } from './_replies';

interface ReportMonthsOptions {
  service: string;
  /** The parameters for the month that this day is in. */
  params: (day: string) => ServerRecord;
  /** Shown after a failure for which the server gives no reason. */
  failure: string;
  /** Finds the reports in the reply, unless the reply is the list of reports. */
  reports?: (reply: any) => unknown;
  /** More fields for the template, beside the report's own. */
  fields?: (report: ServerRecord) => ServerRecord;
  /** Called when a month has loaded, or without a reply when that failed. */
  loaded?: (reply: any) => void;
  /** Called when a day was chosen. */
  onDay?: (day: string) => void;
  picksFirstDay?: boolean;
}

interface ReportMonths extends RecordCalendar {
  /** Loads all months anew, as after a new report. */
  renew(): void;
}

export function createReportMonths(options: ReportMonthsOptions): ReportMonths {
  const { params, reports = (reply) => reply, fields, loaded, onDay, picksFirstDay } = options;
  const replies = rememberReplies(worded(options.service, options.failure));
  const place = $('.records');

  const reportsOn = (day: string) => {
    const reply = replies.of(day.slice(0, 7));
    return reply && rowsOf(reports(reply.data)).filter((report) => dayOf(text(report, 'start_date')) === day);
  };

  async function load({ day }: ServerRecord): Promise<RequestResult> {
    const result = await replies.ask(day.slice(0, 7), params(day));
    if (!result.success) return result;
    const dateList = rowsOf(reports(result.data)).map((report) => text(report, 'start_date'));
    return { ...result, data: { dateList, reply: result.data } };
  }

  function showDay(day: string): void {
    const found = reportsOn(day);
    // If the month hasn't loaded, nobody knows whether it has reports.
    if (found?.length) draw(place, 'report', found, fields);
    else place.html(found ? '<div class="nodata">暂无数据</div>' : '');
    onDay?.(day);
  }

  // Comes before the calendar, so that the old replies are forgotten before the calendar asks for them.
  onDoubt(replies.forget);
  const calendar = createRecordCalendar({
    keepsDate: true,
    picksFirstDay,
    ask: (_, date) => ({ service: load, params: { day: dayOf(date) } }),
    showDay,
    loaded: (data) => loaded?.((data as ServerRecord | undefined)?.reply),
  });

  function renew(): void {
    replies.forget();
    void calendar.show();
  }
  onPull(renew);

  return { ...calendar, renew };
}

export function openReport(report: ServerRecord, more: ServerRecord = {}): void {
  const page = { title: '巡店报告详情', content: 'html/depot/inspection_record' };
  VekApiUI.openWindow('base', 'inspection_record', { ...page, ...more, id: text(report, 'id') });
}
