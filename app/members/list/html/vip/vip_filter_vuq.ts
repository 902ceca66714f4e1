import { changePage } from 'core';
import { FilterParts } from 'kit';
import { buyingPeriods, groupsOfYears, isShown, range } from '../../_filterGroups';
import type { page } from './vip_filter';

/** This edition's lists take other keys, and can't be asked for those who have bought nothing in a period. */
changePage<typeof page>({
  getGroups: () =>
    groupsOfYears(
      isShown('active') && {
        ...range('lastconsume', '活跃度', { ...buyingPeriods(), 自定义时间段: FilterParts.ownPeriod }),
        buyersOnly: '1',
      },
    ),
});
