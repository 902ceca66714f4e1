/*
 * Lists a clerk's members, each marked with whether one style colour is collected for them, and
 * adds or removes such marks. All three services work on db.collected, where a mark is identified
 * by member and style colour together. Adding goes through the same takeBack as deleting, which
 * keeps a pair from being stored twice.
 */
import { pageOf } from '../../../server/paging';
import { listed } from '../../../members/list/listing';
import { memberRow } from '../../../members/rows';
import { conditionOf } from '../../../members/services/lists';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';

const services = 'keloBrelService.service_collection';
const change = { form: 'invoke', keys: 'vip_id user_id stycolver_id style_id' } as const;

service(
  `${services}.CollectionMyClothingQueryService`,
  { form: 'invoke', keys: 'pageindex pagesize Iscollection vip_name vip_extend_id stycolver_id', search: 'vip_name' },
  (ask) => {
    const { db, user, text } = ask;
    // Without vip_extend_id the list falls back to the members of the calling user.
    const own = db.members.filter(({ clerkId, name }) => clerkId === (text('vip_extend_id') || user.id) && ask.matches(name));
    const found = listed(db, own).filter(conditionOf(ask, 'Iscollection'));
    return pageOf(ask, found, (member) => {
      const isCollected = db.collected.some((one) => one.memberId === member.id && one.styleColorId === text('stycolver_id'));
      return {
        ...memberRow(db, member, user, member.bought),
        IS_COLLECT: isCollected ? '1' : '0',
        lastdayMsg: member.bought.last ? `${member.bought.last} 消费` : '暂无时间信息',
      };
    });
  },
);

/**
 * An entry stays as soon as one of the two ids differs, so just the exact pair goes. The entry's
 * userId isn't compared: a mark set by another clerk is removed as well.
 */
function takeBack({ db, text }: Ask): void {
  db.collected = db.collected.filter((one) => one.memberId !== text('vip_id') || one.styleColorId !== text('stycolver_id'));
}

service(`${services}.CollectionMyClothingDelService`, change, takeBack);

service(`${services}.CollectionClothingInsertService`, change, (ask) => {
  const { db, text } = ask;
  if (!byId(db.styleColors, text('stycolver_id'))) throw new Refusal('没有找到该商品');
  if (!byId(db.members, text('vip_id'))) throw new Refusal('没有找到该会员');
  // Both checks come first, so a refused call leaves the marks untouched. Taking the pair back
  // before the push makes a repeated insert replace the old entry, with the latest user_id.
  takeBack(ask);
  db.collected.push({ styleColorId: text('stycolver_id'), memberId: text('vip_id'), userId: text('user_id') });
});
