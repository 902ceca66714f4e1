import { figures, round } from '../../reports/figures';
import { overlaps, progressOf, tasksInScope } from '../../tasks/scope';
import { completion } from '../../tasks/tables/targets';
import { service } from '../../server/service';

/** Sales of the asked stores against their targets. */
service(
  'MiraBrelService.indicator_analysis.QueryIndicatorSaleGeneralService',
  { form: 'invoke', keys: 'beg_date end_date user_id depot_ids? depot_check_name? manage_typeId? dealer_ids? date_type?' },
  (ask) => {
    const { db, period } = ask;
    const stores = ask.stores();
    const ids = new Set(stores.map(({ id }) => id));
    const { amount, memberShare } = figures(db.bills.filter((bill) => ids.has(bill.storeId) && ask.during(bill.soldAt)));
    const target = stores.reduce((sum, { id }) => sum + completion(db, id, '', period.begin, period.end).target, 0);
    return {
      depot_count: stores.length,
      sale_sum: amount,
      plan_sum: round(target),
      finish_rate: target ? round((amount * 100) / target) : 0,
      vip_sale_rate: memberShare,
    };
  },
);

/** Care tasks that the asked clerks, or stores, have done, have yet to do, and have missed. */
service(
  'MiraBrelService.Task.QueryTaskCountService',
  { form: 'invoke', keys: ['beg_date end_date depot_ids clerk_ids?', 'beg_date end_date user_id'] },
  (ask) => {
    const counts = { finished: 0, unfinished: 0, past: 0 };
    const names = { '1': 'unfinished', '2': 'finished', '3': 'past' } as const;
    for (const { task, members } of tasksInScope(ask))
      if (overlaps(ask, task, members)) counts[names[progressOf(task, members)]]++;
    return counts;
  },
);
