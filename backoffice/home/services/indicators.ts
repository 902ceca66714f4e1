import { overlaps, progressOf, tasksInScope } from '../../tasks/scope';
import { service } from '../../server/service';

/** How many care tasks the asked clerks or stores have done, still have to do, and have missed. */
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
