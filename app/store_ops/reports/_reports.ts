import { $, datesOf, definePage, registry, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, mediaGrid, rowsOf, text, today, worded } from 'kit';
import markup from './_reports.html';

const own = '4';
/** The service that lists the submitted reports. */
export const handedIn = 'keloBrelService.service.clerkreport.QueryVQSingleClerkDeportService';

let period = '';
/** The first and last day of the search; "" for no limit. */
let days = { start: '', end: '' };
let reports: List<ServerRecord>;

const reportText = (report: ServerRecord): string => `日报日期: ${report.reportDate}\r\n${report.CONTENT ?? ''}`;

/** The days of the chosen period. Named periods such as this week move on with the calendar. */
function daysNow() {
  if (period !== own) days = { start: '', end: '', ...datesOf(period, true) };
  return days;
}

function showDays(type: string): void {
  period = type;
  for (const tab of $('.periods .common-tab')) tab.classList.toggle('active', tab.getAttribute('val') === type);
  $('.range').toggleClass('dn', type !== own);
  for (const box of $<HTMLButtonElement>('.range button')) box.textContent = days[box.name as keyof typeof days];
}

/** Searches again in another period. If the page has a search box, its present text is used. */
const search = (): void => void (registry.doSearch ?? reports.reload)();

interface Reports {
  at: string | HTMLElement;
  /** Loads the reports. The page adds `user_id`: the clerk whose reports are listed, or "" for the whole store. */
  service: (params: ServerRecord) => Promise<RequestResult>;
}

/** Adds the list of submitted reports, with tabs for the period. The page needs a template "row". */
export function showReports({ at, service }: Reports): List<ServerRecord> {
  $(at as HTMLElement).append(markup);
  const depot_id = VekApi.getLoginUser().DEPARTID;
  reports = list({
    service: worded(service, '查询数据失败'),
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize, search }) => ({
      pageindex,
      pagesize,
      depot_id,
      query: search,
      beg_date: daysNow().start,
      end_date: days.end,
    }),
    fields: (report) => ({
      day: dayOf(report.reportDate).slice(8),
      month: dayOf(report.reportDate).slice(5, 7),
      words: reportText(report),
      photos: mediaGrid(
        rowsOf(report.CLERKIMGLIST).map((photo) => ({ path: text(photo, 'report_img') })),
        { kind: 'vip' },
      ),
    }),
  });
  return reports;
}

definePage({
  onQueryTypeClick(_record: unknown, tab: HTMLElement) {
    const type = tab.getAttribute('val')!;
    // The own period begins with the days that were chosen last.
    if (type === own) days = { start: days.start || today(), end: days.end || today() };
    showDays(type);
    search();
  },

  async doChooseDate(_record: unknown, { name }: HTMLButtonElement) {
    const chosen = await VekApiUI.showDateChoose({ type: 'date', date: days[name as keyof typeof days] });
    if (!chosen?.date) return;
    days = { ...days, [name]: chosen.date };
    showDays(own);
    search();
  },

  onShareOpClick: (report: ServerRecord) => VekApiUI.copyText(reportText(report)),
});
