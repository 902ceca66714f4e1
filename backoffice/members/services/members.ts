/*
 * Answers the calls for one member's details, for a search across stores and for the card types,
 * and changes a member's photo and followers. The reading calls work out purchase figures from the
 * bills each time and pass them to `memberRow`. The changing calls find the member first, refuse
 * if there is none, and then alter the record in place.
 */
import { purchases } from '../../reports/figures';
import { byId } from '../../server/lookup';
import { archiveRow } from '../archive/record';
import { pointsLastSeason } from '../../promotions/points';
import { findMember } from '../find';
import { memberRow } from '../rows';
import { Refusal, service, type Takes } from '../../server/service';

for (const [name, takes] of Object.entries<Takes>({
  'miraBillsVipService.vip.archives.QueryVipInforByUniversalProperties': {
    form: 'invokeV3Java',
    keys: 'v1{ query_value department_id query_type }',
    whose: { query_value: 'customer' },
  },
  'com.kelo.app.service.vip.GetVipDataDaoService': { form: 'invoke', keys: 'vip_id' },
  B9W3: { form: 'invokeOld', keys: 'vip_id', whose: { vip_id: 'customer' } },
})) {
  // One handler serves all three names, which send the member under `query_value` or `vip_id`.
  // Where both rows have a field of the same name, the value from `archiveRow` wins, as it is
  // spread later.
  service(name, takes, ({ db, user, text }) => {
    const member = findMember(db, text('query_value', 'vip_id'));
    if (!member) throw new Refusal('没有找到该会员');
    return [
      {
        ...memberRow(db, member, user, purchases(db.bills).get(member.id)),
        ...archiveRow(db, member),
        vip_score_past: pointsLastSeason(db, member.id),
      },
    ];
  });
}

service(
  'keloBrelService.service.vip.PageQueryVipListWithoutDepotService',
  { form: 'invoke', keys: 'search pageIndex pageSize department_id query_type' },
  (ask) => {
    const { db, user, store, text } = ask;
    // "2" searches all stores and "1" only the caller's own. Any other value covers the own store
    // and those of the same company.
    const reach = text('query_type');
    const found = db.members.filter(
      (member) =>
        ask.matches(member.name, member.mobile, member.cardNo) &&
        (reach === '2' ||
          member.storeId === store?.id ||
          (reach !== '1' && byId(db.stores, member.storeId)?.companyId === store?.companyId)),
    );
    const { data, total } = ask.page(found);
    // The figures are worked out once for all bills, not once per member, and only the members on
    // the page become rows.
    const bought = purchases(db.bills);
    return { data: data.map((member) => memberRow(db, member, user, bought.get(member.id))), total };
  },
);

service(
  'MiraBrelService.Vip.QueryCardTypeService',
  { form: 'invoke', keys: 'user_id? depot_check_name? manage_typeId? dealer_ids? depot_ids?' },
  ({ db }) =>
    db.cardTypes.map(({ id, name, markColor }) => ({
      card_type_id: id,
      viptype_id: id,
      card_type_name: name,
      viptype_name: name,
      mark_color: markColor,
    })),
);

service('keloBrelService.service.vip.VipPhotoUpdateService', { form: 'invoke', keys: 'vip_id vip_photo' }, ({ db, text }) => {
  const member = byId(db.members, text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  member.photo = text('vip_photo');
});

service(
  'keloBrelService.service_collection.UpdateAttentionService',
  { form: 'invoke', keys: 'vip_id user_id data_state' },
  ({ db, user, text }) => {
    const member = byId(db.members, text('vip_id'));
    if (!member) throw new Refusal('没有找到该会员');
    // A user can also follow a member on behalf of the clerk who looks after the member.
    const follower = text('user_id') || user.id;
    // For a member in the pool `clerkId` is empty, so users can then follow only for themselves.
    if (follower !== user.id && follower !== member.clerkId) throw new Refusal('没有权限');
    // Removing the follower first keeps the ids unique when the same call comes twice. Any
    // `data_state` other than "0" ends here as unfollowing: with followers a and b, b sending "1"
    // leaves a.
    member.followerIds = member.followerIds.filter((id) => id !== follower);
    if (text('data_state') === '0') member.followerIds.push(follower);
  },
);
