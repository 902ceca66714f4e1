import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, form, type List, number, onNewDay, request, save, text, today } from 'kit';
import { sectionLines } from '../../../shared/figures';
import { figureLines, showClerks, showFigures, soldText } from '../../../shared/storeFigures';

const reports = 'com.kelo.app.service.report';
const { DEPARTID: depot_id, USERNAME: userName = '', DEPOTINF } = VekApi.getLoginUser();

const shownDate = () => VekApiUI._d_begdate!;
const head = () => $('.calendar-head b');

/** The server's exact figures of the shown day. The screen shows them rounded. */
let ofDay: ServerRecord | undefined;
let clerks: List<ServerRecord>;

function clerkLine(clerk: ServerRecord): string {
  const reached = (name: string) => (text(clerk, name) === '-' ? '0%' : text(clerk, name));
  return [
    ` 姓名:${text(clerk, 'user_name')}`,
    `今日销售:${soldText(clerk, 'day_bill_fsums')}`,
    `今日完成:${reached('day_percents')}`,
    `本月销售:${soldText(clerk, 'mon_bill_fsums')}`,
    `本月完成:${reached('mon_percents')}`,
  ].join(' ');
}

/** The report as a text; undefined while a part of it is still loading. A part that has failed stays empty. */
function reportText(): string | undefined {
  if ($('.loading').length) return void VekApiUI.showToast('数据还没有加载完成');
  const store = text(DEPOTINF, 'DEPARTMENT_NAME');
  const rows = [figureLines('day'), figureLines('month'), figureLines('year'), clerks.records().map(clerkLine)];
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

/** The report of a store's day, which can be sent, copied and shared. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.setDays(today());
    // An unsent summary stays with its day.
    onNewDay(() => page.setDays(form.value('summary') ? head().text() : shownDate()));
    const ofDate: Parameters<typeof showFigures>[2] = ({ dates }) => ({ depot_id, date: dates.start });
    showFigures('day', `${reports}.QueryReportDayService`, ofDate, { loaded: (found) => void (ofDay = found) });
    showFigures('month', `${reports}.QueryReportMonthService`, ofDate);
    showFigures('year', `${reports}.QueryReportYearService`, ofDate);
    clerks = showClerks(`${reports}.QueryClerkSaleTopService`, ofDate);
  },

  /** Shows another day. All figures load anew, so that none of the former day stays on the screen. */
  setDays(date: string) {
    // If the day is the same, its figures stay valid.
    if (head().text() !== date) ofDay = undefined;
    Object.assign(VekApiUI, { _d_begdate: date, _d_enddate: date });
    head().text(date);
    $('.next').toggleClass('disabled', date === today());
    document.dispatchEvent(new Event('choice'));
  },

  moveBy: (days: number) => page.setDays(dayOf(Dates.addDays(Dates.getDate(shownDate())!, days))),
  preMonth: () => page.moveBy(-1),
  nexMonth: () => shownDate() !== today() && page.moveBy(1),

  /** Keeps the day of the month when the month changes. In a shorter month it is the last day. */
  async chooseMonth() {
    const chosen = await VekApiUI.showDateChoose({ type: 'year_mon', date: shownDate() });
    if (chosen?.date) page.setDays(chosen.date);
  },

  async onCmmit() {
    if (!ofDay) return void VekApiUI.showToast('当日数据还没有加载完成');
    const [date_year, date_mon, date_day] = shownDate().split('-');
    const rmark = form.field('summary').val();
    const figures = {
      sale_csums: number(ofDay, 'all_money'),
      sale_vipsums: number(ofDay, 'vip_money'),
      sale_cnum: number(ofDay, 'counts'),
      day_plancsum: number(ofDay, 'day_target'),
      bill_cnt: '0',
    };
    const sent = await save({
      // The figures aren't part of `params`: a second try counts as the same report, even if something was sold meanwhile.
      service: (report) => request('keloBrelService.service.report.DepotdayRptAddService', { ...report, ...figures }),
      params: { depot_id, date_year, date_mon, date_day, rmark, create_name: userName },
      done: '发送成功',
      failed: '获取数据失败',
    });
    if (sent) form.fill('summary', '');
  },

  copyReport() {
    const report = reportText();
    if (report) void VekApiUI.copyText(report);
  },

  /** Puts the whole report on the clipboard, and shares its first line to a chat, where the user pastes the rest. */
  async shareReport() {
    const report = reportText();
    if (!report) return;
    await device.clipboard.write(report);
    const result = await VekApiUI.doWxShare({ shareType: 'text', text: report.split('\r\n')[0], scene: 'session' });
    if (result) void VekApiUI.showToast(result.success ? '分享成功' : `分享失败:${result.msg}`);
  },
});
