// A store's daily report in the sales circle, for the manager who writes it and for its readers. Pages import `_report.css`.
import { $, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { figure, form, type List, number, record, request, rowsOf, save, text, worded } from 'kit';
import { sectionLines } from '../../store_ops/shared/figures';
import { figureLines, showClerks, showFigures, soldText } from '../../store_ops/shared/storeFigures';
import { openPhoto, photoGrid } from '../shared/feed';
import markup from './_report.html';

const figures = 'com.kelo.app.service.report';

type Asked = [service: string, params: ServerRecord];

interface Report {
  storeId: string;
  /** "yyyy-MM-dd" */
  date: string;
  /**
   * The requests for the day's figures, the clerks and the goods. A sent report needs other services than today's report,
   * whose figures still change.
   */
  day: Asked;
  clerks: Asked;
  styles: Asked;
  isSent?: boolean;
}

let clerks: List<ServerRecord>;

/** Draws the report with its figures. The page itself fills the competing brands and the template "traffic". */
export function showReport({ storeId: depot_id, date, isSent, ...asked }: Report): void {
  $('.sales-report').html(markup);
  $('.date').text(Dates.format(Dates.getDate(date)!, 'MM/dd'));
  showFigures('day', ...asked.day, { takesWords: isSent });
  showFigures('month', `${figures}.QueryReportMonthService`, { depot_id, date });
  showFigures('year', `${figures}.QueryReportYearService`, { depot_id, date });
  clerks = showClerks(...asked.clerks);

  const [service, query] = asked.styles;
  record({
    async service(params) {
      const result = await worded(service, '获取style失败')(params);
      return { ...result, data: rowsOf(result).length ? { rows: rowsOf(result) } : undefined };
    },
    at: '.styles',
    row: 'styles',
    query,
    empty: '暂无数据',
    fields: ({ rows }) => ({
      photos: photoGrid(rowsOf(rows).map((style) => ({ path: text(style, 'clothing_img'), note: text(style, 'billsub_nums') }))),
    }),
  });
}

/** Removes line breaks: chats and the server take typed texts in one line. */
export const oneLine = (typed: unknown): string =>
  String(typed ?? '')
    .replace(/[\r\n]+/g, '')
    .trim();

const rivalRows = () => $('.rivals .common-list-item').toArray();
const rivalOf = (row: HTMLElement): ServerRecord => $(row).data('record');

/** Today's amount of each competing brand, as it was typed or sent. */
export const rivalAmounts = (): string[] =>
  rivalRows().map((row) => oneLine($(row).find('input').val() ?? (text(rivalOf(row), 'day_sums') || 0)));

function rivalLines(): string[] {
  const amounts = rivalAmounts();
  return rivalRows().map((row, at) => {
    const rival = rivalOf(row);
    const month = number(rival, 'mon_sums');
    return `品牌:${oneLine(text(rival, 'dict_group_name'))},今日销售额:${amounts[at]}元,月累计销售额:${month}元`;
  });
}

/** The amounts of a competing brand, as the table shows them. */
export const rivalFields = (rival: ServerRecord): ServerRecord => ({
  day_figure: figure(text(rival, 'day_sums') || 0),
  mon_sums: figure(number(rival, 'mon_sums')),
});

const clerkLine = (clerk: ServerRecord): string =>
  [
    `店员:${text(clerk, 'user_name')}`,
    `今日销售额:${soldText(clerk, 'day_bill_fsums')}`,
    `完成:${text(clerk, 'day_percents')}`,
    `本月销售额:${soldText(clerk, 'mon_bill_fsums')}`,
    `本月完成:${text(clerk, 'mon_percents')}`,
  ].join(',');

/** The report as a text; undefined while a part of it is still loading. A part that has failed stays empty. */
function reportText(): string | undefined {
  if ($('.report .loading').length) return void VekApiUI.showToast('数据还没有加载完成');
  const rows = [figureLines('day'), rivalLines(), clerks.records().map(clerkLine), figureLines('month'), figureLines('year')];
  const titles = $('.report .card-title').toArray();
  const [entered, fittings, ranking] = ['jd_nums', 'sc_nums', 'ranking'].map((name) => oneLine(form.value(name)));
  const summary = form.value('mark');
  return [
    ...titles.flatMap((title, at) => sectionLines(at + 1, oneLine(title.textContent), rows[at]!)),
    `进店人数：${entered}人,试穿人数:${fittings}人,楼层排名:${ranking}名`,
    ...(summary ? ['\r\n日报总结：', summary] : []),
  ].join('\r\n');
}

const { preWin, preFrame } = device.page.params;

/** Updates the report in the sales circle that has opened this page. */
export const refreshCircle = (): void =>
  VekApiUI.sendEvent(`refresh_${preWin}`, {}, String(preWin ?? ''), String(preFrame ?? ''));

/** Shares the report with all stores and closes the window. The user is asked first, unless `wasAsked`. */
export const shareReport = (id: string, wasAsked?: boolean) =>
  save({
    async service(params) {
      const result = await request('com.kelo.app.service.comment.VQ_Depotday_RptShareService', params);
      // The circle has to be told before the window closes.
      if (result.success) refreshCircle();
      return result;
    },
    params: { id },
    confirm: wasAsked ? undefined : { msg: '是否确定分享！', sureText: '分享' },
    done: '分享成功',
    failed: '分享失败',
    repeatable: true,
    close: true,
  });

definePage({
  openPhoto,

  copyReport() {
    const report = reportText();
    if (report) void VekApiUI.copyText(report);
  },

  /** Puts the whole report on the clipboard, and shares its first line to a chat, where the user pastes the rest. */
  async sendToChat() {
    const report = reportText();
    if (!report) return;
    await device.clipboard.write(report);
    const result = await VekApiUI.doWxShare({ shareType: 'text', text: report.split('\r\n')[0], scene: 'session' });
    if (result) void VekApiUI.showToast(result.success ? '分享成功' : `分享失败:${result.msg}`);
  },
});
