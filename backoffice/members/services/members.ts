import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { noPurchases, purchases } from '../../reports/figures';
import { byId } from '../../server/lookup';
import type { Member } from '../tables/members';
import { memberRow } from '../rows';
import { Refusal, service } from '../../server/service';

/** The member whose id, card number or mobile this is. */
export const findMember = (db: Database, key: string): Member | undefined =>
  byId(db.members, key) ?? (key ? db.members.find((member) => member.cardNo === key || member.mobile === key) : undefined);

for (const name of [
  'miraBillsVipService.vip.archives.QueryVipInforByUniversalProperties',
  'com.kelo.app.service.vip.GetVipDataDaoService',
  'B9W3',
]) {
  service(name, ({ db, user, text }) => {
    const member = findMember(db, text('query_value', 'vip_id'));
    if (!member) throw new Refusal('没有找到该会员');
    return [memberRow(db, member, user, purchases(db.bills).get(member.id))];
  });
}

service('MiraBrelService.Vip.QueryVipListService', (ask) => {
  const { db, user, text } = ask;
  const stores = new Set(ask.stores().map((store) => store.id));
  const bought = purchases(db.bills);
  const spent = (member: Member) => bought.get(member.id) ?? noPurchases;
  const wanted: Record<string, (member: Member) => boolean> = {
    '1': (member) => member.joinedOn >= day(-30),
    '2': (member) => spent(member).last >= day(-90),
    '3': (member) => member.birthday.slice(5, 7) === day().slice(5, 7),
    '4': (member) => spent(member).amount >= 9000,
  };
  const isWanted = wanted[text('select_type')] ?? (() => true);
  const members = db.members.filter(
    (member) =>
      stores.has(member.storeId) &&
      (!text('vip_extend_id') || member.clerkId === text('vip_extend_id')) &&
      ask.matches(member.name, member.mobile, member.cardNo) &&
      isWanted(member),
  );
  const sorted = ask.sorted(members, {
    '1': (member) => spent(member).last,
    '2': (member) => member.cardIssuedOn,
    '3': (member) => spent(member).amount,
  });
  const { data, total } = ask.page(sorted);
  return { data: data.map((member) => memberRow(db, member, user, spent(member))), total };
});

service('keloBrelService.service.vip.PageQueryVipListWithoutDepotService', (ask) => {
  const { db, user, store, text } = ask;
  const reach = text('query_type');
  const found = db.members.filter(
    (member) =>
      ask.matches(member.name, member.mobile, member.cardNo) &&
      (reach === '2' ||
        member.storeId === store?.id ||
        (reach !== '1' && byId(db.stores, member.storeId)?.companyId === store?.companyId)),
  );
  const { data, total } = ask.page(found);
  const bought = purchases(db.bills);
  return { data: data.map((member) => memberRow(db, member, user, bought.get(member.id))), total };
});

service('MiraBrelService.Vip.QueryCardTypeService', ({ db }) =>
  db.cardTypes.map(({ id, name, markColor }) => ({
    card_type_id: id,
    viptype_id: id,
    card_type_name: name,
    viptype_name: name,
    mark_color: markColor,
  })),
);

service('keloBrelService.service.vip.VipPhotoUpdateService', ({ db, text }) => {
  const member = byId(db.members, text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  member.photo = text('vip_photo');
});

service('keloBrelService.service_collection.UpdateAttentionService', ({ db, user, text }) => {
  const member = byId(db.members, text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  member.followerIds = member.followerIds.filter((id) => id !== user.id);
  if (text('data_state') === '0') member.followerIds.push(user.id);
});
