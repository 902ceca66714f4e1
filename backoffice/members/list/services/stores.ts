/*
 * Gives the member list of the asked stores and the size of each kind of member. Both calls share
 * the store and side filter conditions of `filtered`; the list then narrows by search and kind
 * through `queried`, while the counts test each kind in turn.
 */
import { service } from '../../../server/service';
import { storeScope } from '../../../stores/keys';
import { memberFilter } from '../../keys';
import { listRow, pageOf } from '../listing';
import { filtered, kinds, queried } from '../ofStores';

const listKeys = [
  `user_id select_type check_name vip_extend_id order_column order_type pageindex? pagesize?
  depot_check_name? manage_typeId? dealer_ids? depot_ids? ${memberFilter}`,
  'select_type viptype_id isWechatVip active_type order_column order_type',
];

service('MiraBrelService.Vip.QueryVipListService', { form: 'invoke', keys: listKeys }, (ask) => {
  const sorted = ask.sorted(queried(ask), {
    1: ({ bought }) => bought.last,
    2: ({ cardIssuedOn }) => cardIssuedOn,
    3: ({ bought }) => bought.amount,
  });
  return pageOf(ask, sorted, listRow);
});

service(
  'MiraBrelService.Vip.QueryVipCountService',
  { form: 'invoke', keys: `${storeScope} order_column order_type vip_extend_id? ${memberFilter}` },
  (ask) => {
    const members = filtered(ask);
    // The kinds overlap: a recent member with a birthday this month counts in both, so the counts
    // needn't add up to the number of members.
    return Object.entries(kinds()).map(([count_type, isKind]) => ({ count_type, count: members.filter(isKind).length }));
  },
);
