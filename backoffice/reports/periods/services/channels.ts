import { type Ask, service } from '../../../server/service';
import { monthAround, ranking, scopeAsked, soldOrders, summaryRow, yearOf } from '../asked';
import { figures, percentOf } from '../../figures';
import { channels, completionOverAll, salesByDay, salesIn, soldThrough } from '../sales';

const channelsPerformance = 'mira-service-mobile/api/mobile/allchannelsperfor/sub';

/** The keys of these calls. Each type of period has keys of its own. */
const keysWith = (more = '') =>
  ['date', 'week year', 'year month', 'year'].map((period) => `dateType userId depotId roleId ${period} ${more}`);

const scopeOf = (ask: Ask) => scopeAsked(ask, ask.text('dateType'));
const channelOf = ({ text }: Ask) => text('queryType').replace('-2', '');

/** One record for a month or a year. For a day or a week there is a second record, for the month around it. */
service(`${channelsPerformance}/quota`, { form: 'microservice', keys: keysWith() }, (ask) => {
  const scope = scopeOf(ask);
  const periods = ['1', '2'].includes(ask.text('dateType')) ? [scope, monthAround(scope)] : [scope];
  return periods.map(({ begin, end }) => summaryRow(completionOverAll(ask.db, scope.storeId, scope.clerkId, begin, end)));
});

/** The rank is always the one for the whole year, whatever the period. */
service(`${channelsPerformance}/top`, { form: 'microservice', keys: keysWith('queryType') }, (ask) => {
  const scope = scopeOf(ask);
  return ranking(ask, scope, soldThrough(ask.db, channelOf(ask)), 'bill_fsums', { ...scope, ...yearOf(scope.end) });
});

service(`${channelsPerformance}/completion`, { form: 'microservice', keys: keysWith() }, (ask) => {
  const scope = scopeOf(ask);
  const rows = Object.entries(channels).map(([code, name]) => ({
    code,
    name,
    ...figures(salesIn(scope, soldThrough(ask.db, code)), scope.clerkId),
  }));
  const total = rows.reduce((sum, { amount }) => sum + amount, 0);
  return rows.map(({ code, name, amount, items }) => ({
    TYPE_ID: code,
    TYPE_NAME: name,
    BILL_NUM: items,
    BILL_FSUMS: amount,
    percent: percentOf(amount, total),
  }));
});

service(
  `${channelsPerformance}/completion/sub`,
  { form: 'microservice', keys: keysWith('queryType pageSize=366 pageIndex=1') },
  (ask) => {
    const { data, total } = ask.page(salesByDay(ask.db, scopeOf(ask), soldThrough(ask.db, channelOf(ask))));
    const rows = data.map(({ date, amount, items, percent }) => ({
      plan_date: date,
      BILL_NUM: items,
      COMPLETE: amount,
      percent,
    }));
    return { data: rows, total };
  },
);

service(
  `${channelsPerformance}/saleinfo`,
  { form: 'microservice', keys: keysWith('queryType pageSize=1000 pageIndex=1') },
  (ask) => ask.page(soldOrders(ask, scopeOf(ask), soldThrough(ask.db, channelOf(ask)), 'clothingList')),
);
