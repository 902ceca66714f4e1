import { $, definePage, html, type Markup, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number, record, request, rowsOf, text } from 'kit';
import { drawRing } from '../detail/_chartKinds';
import { figureTable, orderAfter, type TableOrder } from '../shared/figureTable';
import { period, scope } from './_scope';

const path = 'mira-service-mobile/api/mobile/analyse/query';
const all = '合计';

/** Makes one record of a reply's rows and the values that stand beside them. */
const asking =
  (service: string, around: string) =>
  async (params: ServerRecord): Promise<RequestResult> => {
    const result = await request(`${path}/${service}`, params);
    const rows = rowsOf(result.data);
    const data = { rows, total: number(result.data, 'TOTAL'), around: VekApi.getVal(result._s_, around, '1') };
    return result.success ? { ...result, data } : result;
  };

interface Cell {
  count: string;
  /** Begins the title of the list that shows these members. */
  name: string;
  figure: string;
  clerk: string;
}

/** An empty cell has no members to show, so it can't be tapped. */
function cellOf({ count, name, figure, clerk }: Cell): Markup {
  if (VekApi.isNumber(count) && Number(count) === 0) return html`<div></div>`;
  if (!VekApi.isNumber(count)) return html`<div>${count}</div>`;
  return html`<div tap="onReportClick" role="button" name="${name}" figure="${figure}" clerk="${clerk}">${count}</div>`;
}

const levelCell = (cell: ServerRecord) =>
  cellOf({
    count: text(cell, 'NUMS'),
    name: text(cell, 'VIPTYPE_NAME'),
    figure: text(cell, 'VIPTYPE_ID'),
    clerk: text(cell, 'CLERKID'),
  });

/**
 * The columns of the growth table: the field of the count, the field of its total, the head, and the title of the list of
 * members.
 */
const counts = [
  ['SUMMARYCOUNT', 'SUMMARYTOTAL', '有效', '有效会员'],
  ['CREATECOUNT', 'CREATETOTAL', '新增', '新增会员'],
  ['ACTIVATIONCOUNT', 'ACTIVATIONTOTAL', '激活', '激活会员'],
  ['LOSECOUNT', 'LOSETOTAL', '失效', '失效会员'],
  ['NETGROWTH', 'NETGROWTHTOTAL', '净增', '净增长会员'],
] as const;
const growthColumns = counts.map(([, , name], at) => ({ name, code: String(at + 1) }));

const growthRow = (row: ServerRecord, isTotal = false) => {
  const name = isTotal ? all : text(row, 'USER_NAME');
  const clerk = isTotal ? '' : text(row, 'CLERKID', 'CLERK_ID', 'USER_ID');
  const cells = counts.map(([figure, total]) => cellOf({ count: text(row, isTotal ? total : figure), name, figure, clerk }));
  return { names: [name], cells, isTotal };
};

/** Undefined until the user has tapped a head. Until then the server orders the rows. */
let levelOrder: TableOrder | undefined;
let levelColumns: { name: string; code: string }[] = [];
/** How far the table was scrolled when the user sorted it. A column at the far end then stays in sight. */
let scrolled = 0;
let growthOrder: TableOrder = { by: '1', raises: {} };

const dateOf = ({ start, end }: { start: string; end: string }) => `${start},${end}`;
/** A column of sums has no code, and the server can't sort by it. */
const sortKeys = ({ by, raises }: TableOrder) => ({ orderBy: by, isDesc: by && (raises[by] ?? '1') });

let levels: ReturnType<typeof record>;
let growth: ReturnType<typeof record>;

/** The store's members by clerk: how many have each kind of card, and how many came and went. */
export const clerkTables = definePage({
  getLevel() {
    let shown = '';
    levels = record({
      service: asking('grade', 'SUMMARY'),
      at: '.levels',
      row: 'levels',
      query({ dates }) {
        const date = dateOf(dates);
        if (date !== shown) levelOrder = undefined;
        shown = date;
        const sorted = levelOrder && sortKeys(levelOrder);
        return { pageIndex: 1, pageSize: 10000, method_type: 'GET', ...sorted, date, depotId: scope.store };
      },
      fields({ rows, around }) {
        const summary = rowsOf(around);
        if (!levelOrder)
          levelColumns = summary.map((card) => ({ name: text(card, 'VIPTYPE_NAME'), code: text(card, 'VIPTYPE_ID') }));
        const order = levelOrder ?? { by: levelColumns[0]?.code ?? '', raises: {} };
        const clerks = (rows as ServerRecord[]).map((clerk) => ({
          names: [text(clerk, 'USER_NAME')],
          cells: rowsOf(VekApi.getVal(clerk, 'LIST', '1')).map(levelCell),
        }));
        const total = { names: [all], cells: summary.map(levelCell), isTotal: true };
        const table = { names: ['导购'], columns: levelColumns, order, rows: [...clerks, total] };
        return { table: figureTable(table) };
      },
      loaded({ total, around }) {
        $('.levels .table-main-con').scrollLeft(scrolled);
        clerkTables.setSaleChart(total ? rowsOf(around) : []);
      },
    });
  },

  onOrderClick(raise: string, head: JQuery) {
    if (head.closest('.growth').length) {
      growthOrder = orderAfter(growthOrder, raise, head);
      return void growth.reload();
    }
    levelOrder = orderAfter(levelOrder ?? { by: '', raises: {} }, raise, head);
    scrolled = head.closest('.table-main-con').scrollLeft() ?? 0;
    void levels.reload();
  },

  setSaleChart(cards: ServerRecord[]) {
    const slices = cards
      .filter((card) => text(card, 'viptype_name') !== all)
      .map((card) => ({
        label: `${text(card, 'viptype_name')}${text(card, 'nums')}人，占比${text(card, 'rate')}%`,
        value: number(card, 'nums'),
      }));
    drawRing('salesTrendChart', $('.level-pie'), slices, {
      legend: { orient: 'vertical', left: 'auto', right: 8, top: 'middle', bottom: 'auto' },
      series: {
        radius: '70%',
        center: ['24%', '50%'],
        silent: true,
        minAngle: 15,
        label: { show: false },
        labelLine: { show: false },
      },
    });
  },

  getSale() {
    growth = record({
      service: asking('netgrowth', 'summary'),
      at: '.growth',
      row: 'growth',
      query: ({ dates }) => ({
        pageIndex: 1,
        pageSize: 100000,
        method_type: 'GET',
        ...sortKeys(growthOrder),
        date: dateOf(dates),
        depotId: scope.store,
        queryState: $('.states .checked').attr('val'),
      }),
      fields({ rows, around }) {
        const clerks = (rows as ServerRecord[]).map((row) => growthRow(row));
        const table = { names: ['导购'], columns: growthColumns, order: growthOrder };
        if (!clerks.length) return { table: html`${figureTable(table)}<div class="nodata">暂无数据</div>` };
        return { table: figureTable({ ...table, rows: [...clerks, growthRow(around, true)] }) };
      },
    });
  },

  onStateClick(_: unknown, state: HTMLElement) {
    $(state).addClass('checked').siblings().removeClass('checked');
    void growth.reload();
  },

  /** Shows the members behind a count. */
  onReportClick(_: unknown, cell: HTMLElement) {
    const [name, figure, clerk] = ['name', 'figure', 'clerk'].map((one) => cell.getAttribute(one) ?? '');
    const [, , , suffix = '会员'] = counts.find(([field]) => field === figure) ?? [];
    VekApiUI.openWindow('base', 'vip_analysis_list', {
      title: `${name}${suffix}`,
      content: 'html/vip/vip_analysis_list',
      // "-2" means all clerks of the store.
      clerkId: clerk || '-2',
      date: dateOf(period()),
      qryName: figure,
    });
  },
});
