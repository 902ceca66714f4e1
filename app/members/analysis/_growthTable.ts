/*
 * Shows a table with five counts for each clerk and a row of totals. `getSale` creates the record
 * that the two handlers below it reload, so it has to run first. The order is kept in the module:
 * the query sends it to the server, and the head of the table shows the same one.
 */
import { $, definePage, html, type ServerRecord } from 'core';
import { record, text } from 'kit';
import { figureTable, orderAfter, type TableOrder } from '../shared/figureTable';
import { all, asking, cellOf, dateOf, sortKeys } from './_clerkCells';
import { scope } from './_scope';

/** The columns: the field of the count, the field of its total, the head, and what the members behind the count are called. */
const counts = [
  ['SUMMARYCOUNT', 'SUMMARYTOTAL', '有效', '有效会员'],
  ['CREATECOUNT', 'CREATETOTAL', '新增', '新增会员'],
  ['ACTIVATIONCOUNT', 'ACTIVATIONTOTAL', '激活', '激活会员'],
  ['LOSECOUNT', 'LOSETOTAL', '失效', '失效会员'],
  ['NETGROWTH', 'NETGROWTHTOTAL', '净增', '净增长会员'],
] as const;
/**
 * Codes count from 1, so 新增 at index 1 has code "2", which goes to the server as `orderBy`. Moving
 * an entry of `counts` changes its code.
 */
const columns = counts.map(([, , name], at) => ({ name, code: String(at + 1) }));

let table: ReturnType<typeof record>;
let order: TableOrder = { by: '1', raises: {} };

function growthRow(row: ServerRecord, isTotal = false) {
  const name = isTotal ? all : text(row, 'USER_NAME');
  const clerk = isTotal ? '' : text(row, 'CLERKID', 'CLERK_ID', 'USER_ID');
  // The total row also passes the clerk's field as its figure: a tap on the total of 失效 asks for
  // LOSECOUNT, not LOSETOTAL.
  const cells = counts.map(([figure, total, , members]) =>
    cellOf({ count: text(row, isTotal ? total : figure), title: name + members, figure, clerk }),
  );
  return { names: [name], cells, isTotal };
}

/** How many members of each clerk came and went. */
export const growthTable = definePage({
  getSale() {
    table = record({
      service: asking('netgrowth', 'summary'),
      at: '.growth',
      row: 'growth',
      query: ({ dates }) => ({
        pageIndex: 1,
        pageSize: 100000,
        method_type: 'GET',
        ...sortKeys(order),
        date: dateOf(dates),
        depotId: scope.store,
        queryState: $('.states .checked').attr('val'),
      }),
      fields({ rows, around }) {
        const clerks = (rows as ServerRecord[]).map((row) => growthRow(row));
        const head = { names: ['导购'], columns, order };
        if (!clerks.length) return { table: html`${figureTable(head)}<div class="nodata">暂无数据</div>` };
        return { table: figureTable({ ...head, rows: [...clerks, growthRow(around, true)] }) };
      },
    });
  },

  sortGrowth(raise: string, head: JQuery) {
    order = orderAfter(order, raise, head);
    void table.reload();
  },

  onStateClick(_: unknown, state: HTMLElement) {
    // The mark has to move before the reload, because the query reads the state from `.checked`.
    $(state).addClass('checked').siblings().removeClass('checked');
    void table.reload();
  },
});
