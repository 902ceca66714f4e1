/*
 * Shows how many cards of each kind the clerks' members have, as a table and as a pie of the
 * store's summary. `getLevel` creates the record that `sortLevels` reloads, so it has to run
 * first. On each load `query` settles the order, `fields` builds the table from it, and `loaded`
 * restores the scroll position and draws the pie.
 */
import { $, definePage, type ServerRecord, VekApi } from 'core';
import { number, record, rowsOf, text } from 'kit';
import { drawRing } from '../detail/_chartKinds';
import { figureTable, orderAfter, type TableOrder } from '../shared/figureTable';
import { all, asking, cellOf, dateOf, sortKeys } from './_clerkCells';
import { scope } from './_scope';

let table: ReturnType<typeof record>;
/** Undefined until the user has tapped a head. Until then the server orders the rows. */
let order: TableOrder | undefined;
let columns: { name: string; code: string }[] = [];
/** How far the table was scrolled when the user sorted it. A column at the far end then stays in sight. */
let scrolled = 0;

const levelCell = (cell: ServerRecord) =>
  cellOf({
    count: text(cell, 'NUMS'),
    title: `${text(cell, 'VIPTYPE_NAME')}会员`,
    figure: text(cell, 'VIPTYPE_ID'),
    clerk: text(cell, 'CLERKID'),
  });

/** How many members with each kind of card every clerk has, and a pie for the whole store. */
export const levelTable = definePage({
  getLevel() {
    let shown = '';
    table = record({
      service: asking('grade', 'SUMMARY'),
      at: '.levels',
      row: 'levels',
      query({ dates }) {
        const date = dateOf(dates);
        // The order holds for one period. Without this reset, a new period would keep the old
        // columns too, since `fields` renews them only while there is no order.
        if (date !== shown) order = undefined;
        shown = date;
        return { pageIndex: 1, pageSize: 10000, method_type: 'GET', ...(order && sortKeys(order)), date, depotId: scope.store };
      },
      fields({ rows, around }) {
        const summary = rowsOf(around);
        // After a tap the columns stay as they were, even if the sorted reply lists the cards
        // differently.
        if (!order) columns = summary.map((card) => ({ name: text(card, 'VIPTYPE_NAME'), code: text(card, 'VIPTYPE_ID') }));
        const clerks = (rows as ServerRecord[]).map((clerk) => ({
          names: [text(clerk, 'USER_NAME')],
          cells: rowsOf(VekApi.getVal(clerk, 'LIST', '1')).map(levelCell),
        }));
        const total = { names: [all], cells: summary.map(levelCell), isTotal: true };
        // Before a tap the first column is marked as the sorted one, although the request names no
        // order.
        const shownOrder = order ?? { by: columns[0]?.code ?? '', raises: {} };
        return { table: figureTable({ names: ['导购'], columns, order: shownOrder, rows: [...clerks, total] }) };
      },
      loaded({ total, around }) {
        // The reload has put a new table in place, which starts at its left edge.
        $('.levels .table-main-con').scrollLeft(scrolled);
        // A total of 0 empties the pie, even if the summary still lists kinds of cards.
        levelTable.setSaleChart(total ? rowsOf(around) : []);
      },
    });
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

  sortLevels(raise: string, head: JQuery) {
    order = orderAfter(order ?? { by: '', raises: {} }, raise, head);
    // Read before the reload, which replaces the scrolled element.
    scrolled = head.closest('.table-main-con').scrollLeft() ?? 0;
    void table.reload();
  },
});
