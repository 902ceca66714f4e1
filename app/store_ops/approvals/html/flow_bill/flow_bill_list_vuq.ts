/*
 * Changes the document list so that it is limited to a period, the last seven days at first.
 * `ready` stores that period in `VekApiUI` and shows its name in the header before it runs the
 * base `ready`, which creates the list.
 */
import { basePage, changePage, datesOf, VekApiUI } from 'core';
import { Header } from 'kit';
import type { page } from './flow_bill_list';

const lastDays = { name: '近7天', type: '9' };
const periods = [
  lastDays,
  { name: '昨日', type: '6' },
  { name: '今日', type: '1' },
  { name: '本周', type: '2' },
  { name: '本月', type: '3' },
  { name: '本年', type: '5' },
  { name: '自定义', type: '4' },
];

const base = basePage<typeof page>();
const added = {
  async onRightBtnClick() {
    const items = periods.map((period) => ({ ...period, value: period.type }));
    const chosen = await VekApiUI.chooseDateType({ items, range: '1', position: 'topRight', marginRight: 8 });
    if (chosen) Header.showChoice(chosen.name);
  },
};

/** In this edition the documents are listed by period. */
changePage<typeof page & typeof added>({
  ...added,

  ready() {
    const { start, end } = datesOf(lastDays.type, true);
    Object.assign(VekApiUI, { _d_chooseDateType: lastDays.type, _d_begdate: start, _d_enddate: end });
    Header.showChoice(lastDays.name);
    base.ready();
  },

  // Whole days are covered: if start and end are the same day, the range still runs from 00:00:00
  // to 23:59:59.
  period: ({ start, end }) => ({ begDate: `${start} 00:00:00`, endDate: `${end} 23:59:59` }),
});
