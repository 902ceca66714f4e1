/*
 * Registers the lists of members behind the sale, repeat purchase and loss figures. One handler
 * serves all three: it collects the members of a kind, narrows them by search and filter, sorts
 * them and cuts out a page.
 */
import { service } from '../../../server/service';
import { storeScope } from '../../../stores/keys';
import { membersBehind } from '../../analysis/behind';
import { memberFilter } from '../../keys';
import { isFound, listed, pageOf } from '../../list/listing';
import { filterOf } from '../../list/ofStores';
import { kinds } from '../figures';

const keys = `pageindex pagesize order_column order_type check_name ${storeScope} vip_extend_id? ${memberFilter}
  beg_date? end_date? date_type?`;

for (const [name, kind] of [
  ['QueryVipSaleVipListService', 'sale'],
  ['QueryVipRebuyVipListService', 'rebuy'],
  ['QueryVipLossVipListService', 'loss'],
] as const)
  service(`MiraBrelService.vip_analysis.${name}`, { form: 'invoke', keys }, (ask) => {
    // The search runs on the plain members, so `listed` builds rows only for those that match.
    const members = [...membersBehind(ask, kinds[kind], ask.stores()).keys()].filter((member) => isFound(ask, member));
    const sorted = ask.sorted(listed(ask.db, members).filter(filterOf(ask)), {
      1: ({ bought }) => bought.last,
      2: ({ points }) => points,
      3: ({ bought }) => bought.amount,
    });
    // Paging comes last, because a page cut earlier would be filtered and sorted only within
    // itself.
    return pageOf(ask, sorted);
  });
