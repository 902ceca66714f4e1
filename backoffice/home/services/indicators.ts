import { day } from '../../server/days';
import { figures, round } from '../../reports/figures';
import { byId } from '../../server/lookup';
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
    const { db, list } = ask;
    const stores = new Set(ask.stores().map(({ id }) => id));
    const clerks = list('clerk_ids');
    const counts = { finished: 0, unfinished: 0, past: 0 };
    for (const { id, begin, end } of db.careTasks) {
      if (!ask.during(begin)) continue;
      const members = db.taskMembers.filter(
        ({ taskId, clerkId, memberId }) =>
          taskId === id && (clerks.length ? clerks.includes(clerkId) : stores.has(byId(db.members, memberId)!.storeId)),
      );
      if (members.length)
        counts[members.every(({ state }) => state === '2') ? 'finished' : end < day() ? 'past' : 'unfinished']++;
    }
    return counts;
  },
);
