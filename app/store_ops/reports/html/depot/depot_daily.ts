import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, form, list, type List, number, record, save, text, today, worded } from 'kit';
import { sectionLines, withUnits } from '../../../shared/figures';

const reports = 'com.kelo.app.service.report';
const { DEPARTID: depot_id, USERNAME: userName = '', DEPOTINF } = VekApi.getLoginUser();

/** The three kinds of figures load beside each other, each with a service of its own. */
const sections = {
  day: { service: `${reports}.QueryReportDayService`, units: { 元: ['all_money', 'vip_money', 'day_target'], 件: ['counts'] } },
  month: {
    service: `${reports}.QueryReportMonthService`,
    units: { 元: ['m_all_money', 'm_vip_money', 'month_target', 'm_last_money'], 件: ['m_counts'] },
  },
  year: {
    service: `${reports}.QueryReportYearService`,
    units: { 元: ['last_year', 'avg12_mun', 'this_year_fsums', 'm_last_allmoney'] },
  },
};

const shownDate = () => VekApiUI._d_begdate!;

/** What the server has told of the shown day, before it was rounded for the screen. */
let ofDay: ServerRecord | undefined;
let clerks: List<ServerRecord>;

const figureRows = (name: string) =>
  $(`.${name}-figures .figures > *`)
    .toArray()
    .map((row) => `${$(row).find('.figure-name').text()}：${$(row).find('.figure').text()}`);

function clerkLine(clerk: ServerRecord): string {
  const sold = (name: string) => (text(clerk, name) === '休' ? '休' : `${text(clerk, name)}元`);
  const reached = (name: string) => (text(clerk, name) === '-' ? '0%' : text(clerk, name));
  return [
    ` 姓名:${text(clerk, 'user_name')}`,
    `今日销售:${sold('day_bill_fsums')}`,
    `今日完成:${reached('day_percents')}`,
    `本月销售:${sold('mon_bill_fsums')}`,
    `本月完成:${reached('mon_percents')}`,
  ].join(' ');
}

/** The report as a text. While a part of it is missing there is none, and the person is told. */
function reportText(): string | undefined {
  if ($('.loading, .failed').length) return void VekApiUI.showToast('数据还没有加载完成');
  const store = text(DEPOTINF, 'DEPARTMENT_NAME');
  const rows = [...Object.keys(sections).map(figureRows), clerks.records().map(clerkLine)];
  const titles = $('.card-title')
    .toArray()
    .map((title) => title.textContent ?? '');
  const summary = form.value('summary');
  return [
    `店铺日报${shownDate()}`,
    ...(store || userName ? ['', userName ? `${store}\t\t${userName}` : store] : []),
    ...titles.flatMap((title, at) => ['', ...sectionLines(at + 1, title, rows[at]!)]),
    ...(summary ? ['', '日报总结：', summary] : []),
  ].join('\r\n');
}

/** The report of a store's day, to send, to copy and to share. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.setDays(today());
    for (const [row, { service, units }] of Object.entries(sections)) {
      record({
        service: worded((params) => VekApi.invoke(service, params, null, false), '获取数据失败'),
        at: `.${row}-figures`,
        row,
        query: ({ dates }) => ({ depot_id, date: dates.start }),
        fields: withUnits(units),
        loaded: (found) => void (row === 'day' && (ofDay = found)),
      });
    }
    clerks = list({
      service: worded(`${reports}.QueryClerkSaleTopService`, '获取店员业绩失败'),
      query: ({ dates }) => ({ depot_id, date: dates.start }),
    });
  },

  /** The figures follow: none of another day stays on the screen. */
  setDays(date: string) {
    ofDay = undefined;
    Object.assign(VekApiUI, { _d_begdate: date, _d_enddate: date });
    $('.calendar-head b').text(date);
    $('.next').toggleClass('disabled', date === today());
    document.dispatchEvent(new Event('choice'));
  },

  moveBy: (days: number) => page.setDays(dayOf(Dates.addDays(Dates.getDate(shownDate())!, days))),
  preMonth: () => page.moveBy(-1),
  nexMonth: () => shownDate() !== today() && page.moveBy(1),

  /** The day of the month stays; a shorter month gives its last one. */
  async chooseMonth() {
    const chosen = await VekApiUI.showDateChoose({ type: 'year_mon', date: shownDate() });
    if (chosen?.date) page.setDays(chosen.date);
  },

  async onCmmit() {
    if (!ofDay) return void VekApiUI.showToast('当日数据还没有加载完成');
    const [date_year, date_mon, date_day] = shownDate().split('-');
    const rmark = form.field('summary').val();
    const sent = await save({
      service: 'keloBrelService.service.report.DepotdayRptAddService',
      params: {
        depot_id,
        date_year,
        date_mon,
        date_day,
        rmark,
        create_name: userName,
        sale_csums: number(ofDay, 'all_money'),
        sale_vipsums: number(ofDay, 'vip_money'),
        sale_cnum: number(ofDay, 'counts'),
        day_plancsum: number(ofDay, 'day_target'),
        bill_cnt: '0',
      },
      done: '发送成功',
      failed: '获取数据失败',
    });
    if (sent) form.fill('summary', '');
  },

  copyReport() {
    const report = reportText();
    if (report) void VekApiUI.copyText(report);
  },

  /** The chat gets the first line; the whole report is on the clipboard, to be pasted below it. */
  async shareReport() {
    const report = reportText();
    if (!report) return;
    await device.clipboard.write(report);
    const result = await VekApiUI.doWxShare({ shareType: 'text', text: report.split('\r\n')[0], scene: 'session' });
    if (result) void VekApiUI.showToast(result.success ? '分享成功' : `分享失败:${result.msg}`);
  },
});
