// A store's daily report in the sales circle, as its manager writes it and as the others read it. Pages import
// `_report.css`.
import { $, Dates, definePage, type ServerRecord, VekApiUI } from 'core';
import { form, type List, record, request, rowsOf, save, text, worded } from 'kit';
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
  /** Today's figures still change; those of a sent report have services of their own. */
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

/** In a chat, and on the server, what was typed takes one line. */
export const oneLine = (typed: unknown): string =>
  String(typed ?? '')
    .replace(/[\r\n]+/g, '')
    .trim();

/** What stands in the amount field of each competing brand. */
export const rivalAmounts = (): string[] =>
  $('.rivals .amount')
    .toArray()
    .map((cell) => oneLine($(cell).find('input').val() ?? cell.textContent));

function rivalLines(): string[] {
  const amounts = rivalAmounts();
  return $('.rivals .common-list-item')
    .toArray()
    .map((row, at) => {
      const [name, , month] = $(row).children('.common-list-item-col').toArray();
      return `品牌:${oneLine(name!.textContent)},今日销售额:${amounts[at]}元,月累计销售额:${oneLine(month!.textContent)}元`;
    });
}

const clerkLine = (clerk: ServerRecord): string =>
  [
    `店员:${text(clerk, 'user_name')}`,
    `今日销售额:${soldText(clerk, 'day_bill_fsums')}`,
    `完成:${text(clerk, 'day_percents')}`,
    `本月销售额:${soldText(clerk, 'mon_bill_fsums')}`,
    `本月完成:${text(clerk, 'mon_percents')}`,
  ].join(',');

/** The report as a text. While a part of it is missing there is none, and the person is told. */
function reportText(): string | undefined {
  if ($('.report').find('.loading, .failed').length) return void VekApiUI.showToast('数据还没有加载完成');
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

/** The sales circle that has opened the report shows it as it is now. */
export const refreshCircle = (): void =>
  VekApiUI.sendEvent(`refresh_${preWin}`, {}, String(preWin ?? ''), String(preFrame ?? ''));

/** Shows the report to all stores and closes the window. Asks first, unless the person was asked already. */
export const shareReport = (id: string, wasAsked?: boolean) =>
  save({
    async service(params) {
      const result = await request('com.kelo.app.service.comment.VQ_Depotday_RptShareService', params);
      // The window is about to close.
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

  /** The chat gets the first line; the whole report is on the clipboard, to be pasted below it. */
  async sendToChat() {
    const report = reportText();
    if (!report) return;
    await device.clipboard.write(report);
    const result = await VekApiUI.doWxShare({ shareType: 'text', text: report.split('\r\n')[0], scene: 'session' });
    if (result) void VekApiUI.showToast(result.success ? '分享成功' : `分享失败:${result.msg}`);
  },
});
