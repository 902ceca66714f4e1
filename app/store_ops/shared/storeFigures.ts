// A store's sales for its reports: of a day, its month and its year, and by clerk. Pages import `storeFigures.css`.
import { $, type ServerRecord, VekApi } from 'core';
import { figure, list, type List, record, text, worded } from 'kit';
import { withUnits } from './figures';
import templates from './storeFigures.html';

$(document.body).append(templates);

const units = {
  day: { 元: ['all_money', 'vip_money', 'day_target'], 件: ['counts'], 笔: ['bill_num'] },
  month: { 元: ['m_all_money', 'm_vip_money', 'month_target', 'm_last_money'], 件: ['m_counts'] },
  year: { 元: ['last_year', 'avg12_mun', 'this_year_fsums', 'm_last_allmoney'] },
};
export type Period = keyof typeof units;

type Query = Parameters<typeof record>[0]['query'];

interface FigureOptions {
  /** Whether a text may stand in place of an amount, as in reports that were sent. */
  takesWords?: boolean;
  loaded?: (figures: ServerRecord) => void;
}

/** Fills the page's `<div class="day-figures"></div>`, or the one for the month or the year. */
export function showFigures(period: Period, service: string, query: Query, { takesWords, loaded }: FigureOptions = {}): void {
  record({
    service: worded((params) => VekApi.invoke(service, params, null, false), '获取数据失败'),
    at: `.${period}-figures`,
    row: `${period}-figures`,
    query,
    fields: withUnits(units[period], takesWords),
    loaded,
  });
}

/** The shown figures as lines of text. */
export const figureLines = (period: Period): string[] =>
  $(`.${period}-figures .figures > *`)
    .toArray()
    .map((row) => `${$(row).find('.figure-name').text()}：${$(row).find('.figure').text()}`);

/** Fills the page's `<div class="list clerk-figures"></div>` with the clerks' sales. */
export const showClerks = (service: string, query: Query): List<ServerRecord> =>
  list({
    service: worded(service, '获取店员业绩失败'),
    at: '.clerk-figures',
    row: 'clerk-figures',
    query,
    fields: (clerk) => ({
      day_bill_fsums: figure(text(clerk, 'day_bill_fsums')),
      mon_bill_fsums: figure(text(clerk, 'mon_bill_fsums')),
    }),
  });

/** An amount in a clerk's row; "休" if the clerk was off that day. */
export const soldText = (clerk: ServerRecord, name: string): string =>
  text(clerk, name) === '休' ? '休' : `${text(clerk, name)}元`;
