import { $, datesOf, definePage, registry, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, type List, mediaGrid, rowsOf, text, today, worded } from 'kit';
import markup from './_reports.html';

const own = '4';
/** Lists the reports that were handed in. */
export const handedIn = 'keloBrelService.service.clerkreport.QueryVQSingleClerkDeportService';

let period = '';
/** Either may be open. */
let days = { start: '', end: '' };
let reports: List<ServerRecord>;

const reportText = (report: ServerRecord): string => `日报日期: ${report.reportDate}\r\n${report.CONTENT ?? ''}`;

/** Those of a named period are today's. */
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

/** Another period is searched with what the page's box holds by now, if it has one. */
const search = (): void => void (registry.doSearch ?? reports.reload)();

interface Reports {
  at: string | HTMLElement;
  /** Adds whose reports they are, as `user_id`, which is empty for those of the whole store. */
  service: (params: ServerRecord) => Promise<RequestResult>;
}

/** Adds the reports that clerks have handed in, with their periods. The page has the template "row". */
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
    // Days of one's own begin as those that were chosen last.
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
