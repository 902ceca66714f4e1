/*
 * Answers questions about the settings of one promotion item: its limits, its days in a month, its
 * steps and its members. Each service first finds the item through `askedItem`, then turns null
 * settings into flags of 0 or into empty lists.
 */
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';

const ofItem = 'depot_id P0742_ID PROMOTIONS_ID';
const paging = 'pageIndex pageSize start end';

/**
 * The item must also belong to the promotion named in the request; a mismatched pair is refused
 * like an unknown id.
 */
function askedItem({ db, text }: Ask) {
  const item = byId(db.promotionItems, text('P0742_ID'));
  if (!item || item.promotionId !== text('PROMOTIONS_ID')) throw new Refusal('促销活动不存在');
  return item;
}

service('B8Z2', { form: 'invokeOld', keys: ofItem }, (ask) => {
  const { hours, days, memberIds, withMemberDiscount } = askedItem(ask);
  // `SET_VIP_DISCOUNT` runs the other way round: it is 0 when the member's discount is added.
  return {
    SET_RUNTIME: hours ? 1 : 0,
    RUN_BEGTIME: hours?.from ?? '',
    RUN_ENDTIME: hours?.to ?? '',
    SET_RUNDATE: days ? 1 : 0,
    SET_VIP: memberIds ? 1 : 0,
    SET_VIP_DISCOUNT: withMemberDiscount ? 0 : 1,
  };
});

service('B8ZY', { form: 'invokeOld', keys: `${ofItem} setdate` }, (ask) => {
  // '2024-05-17' becomes '2024-05', the prefix that the days are matched against.
  const month = ask.text('setdate').slice(0, 7);
  return { SETDATE: (askedItem(ask).days ?? []).filter((day) => day.startsWith(month)).join() };
});

service('B8YX', { form: 'invokeOld', keys: `${ofItem} ${paging}` }, (ask) =>
  ask.page(askedItem(ask).steps.map(({ condition, offer }) => ({ CONDITION_NAME: condition, OFFER_NAME: offer }))),
);

service('B8X0', { form: 'invokeOld', keys: `${ofItem} ${paging}` }, (ask) => {
  const { data, total } = ask.page(askedItem(ask).memberIds ?? []);
  return {
    data: data.flatMap((id) => {
      const member = byId(ask.db.members, id);
      // A member who no longer exists is left out of the page, but `total` still counts the id.
      if (!member) return [];
      const { cardNo, name, mobile, cardTypeId } = member;
      return {
        VIP_ID: id,
        CARD_ID: cardNo,
        VIP_NAME: name,
        VIP_MOBILE: mobile,
        VIPTYPE_NAME: byId(ask.db.cardTypes, cardTypeId)?.name ?? '',
      };
    }),
    total,
  };
});
