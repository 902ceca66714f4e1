import { changePage } from 'core';
import { FilterParts } from 'kit';
import { buyingPeriods, groupsOfYears, isShown, range } from '../../_filterGroups';
import type { page } from './vip_filter';

/** The services of this edition's lists take other parameters, and can't find members who have bought nothing in a period. */
changePage<typeof page>({
  getGroups: () =>
    groupsOfYears(
      isShown('active') && {
        ...range('lastconsume', '活跃度', { ...buyingPeriods(), 自定义时间段: FilterParts.ownPeriod }),
        buyersOnly: '1',
      },
    ),
});
