// What the two tables of clerks have in common: how they ask the server, and cells that open the members behind a count.
import { definePage, html, type Markup, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number, request, rowsOf } from 'kit';
import type { TableOrder } from '../shared/figureTable';
import { period } from './_scope';

/** The name of the row for all clerks. */
export const all = '合计';

/** Makes one record of a reply's rows and the values that stand beside them. */
export const asking =
  (service: string, around: string) =>
  async (params: ServerRecord): Promise<RequestResult> => {
    const result = await request(`mira-service-mobile/api/mobile/analyse/query/${service}`, params);
    const rows = rowsOf(result.data);
    const data = { rows, total: number(result.data, 'TOTAL'), around: VekApi.getVal(result._s_, around, '1') };
    return result.success ? { ...result, data } : result;
  };

export const dateOf = ({ start, end }: { start: string; end: string }): string => `${start},${end}`;

/** A column of sums has no code, and the server can't sort by it. */
export const sortKeys = ({ by, raises }: TableOrder) => ({ orderBy: by, isDesc: by && (raises[by] ?? '1') });

interface Cell {
  count: string;
  /** The title of the list that shows these members. */
  title: string;
  figure: string;
  clerk: string;
}

/** An empty cell has no members to show, so it can't be tapped. */
export function cellOf({ count, title, figure, clerk }: Cell): Markup {
  if (VekApi.isNumber(count) && Number(count) === 0) return html`<div></div>`;
  if (!VekApi.isNumber(count)) return html`<div>${count}</div>`;
  return html`<div tap="onReportClick" role="button" name="${title}" figure="${figure}" clerk="${clerk}">${count}</div>`;
}

definePage({
  /** Shows the members behind a count. */
  onReportClick(_: unknown, cell: HTMLElement) {
    const [title, qryName, clerk] = ['name', 'figure', 'clerk'].map((one) => cell.getAttribute(one) ?? '');
    VekApiUI.openWindow('base', 'vip_analysis_list', {
      title,
      content: 'html/vip/vip_analysis_list',
      // "-2" means all clerks of the store.
      clerkId: clerk || '-2',
      date: dateOf(period()),
      qryName,
    });
  },
});
