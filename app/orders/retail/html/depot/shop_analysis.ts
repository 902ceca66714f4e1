import { definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { ownStore } from '../../../_user';
import { showSales } from '../../_sales';

const services = 'mira-service-mobile/api/mobile/clerksale';
const param = (name: string) => text(device.page.params, name);

/** The analysis page that opens this one counts its periods from 0. */
function firstPeriod() {
  const period = { 1: '2', 2: '3', 3: '4' }[param('day')] ?? '1';
  const [start, end] =
    period === '4' ? [param('strday'), param('benday')].map((time) => time.slice(0, 10)) : param('date').split(',');
  return start && end ? { period, days: { start, end } } : { period: period === '4' ? '1' : period };
}

/** The bills behind one figure of the clerks' sales analysis. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showSales({
      rows: `${services}/clerksalesub`,
      total: `${services}/salesubtotal`,
      ...firstPeriod(),
      filter: ({ start, end }, searchValue) => ({
        pageSize: 15,
        userId: param('userId'),
        depotId: ownStore(),
        orderType: param('orderType'),
        date: `${start},${end}`,
        searchValue,
      }),
      paging: (pageIndex) => ({ pageIndex }),
      // The amount keeps all decimals that the server sends.
      fields: (bill) => ({ paid: text(bill, 'order_fsums') }),
    });
  },
});
