/*
 * Answers the overview of a shop's membership: how many members there are, what a chosen figure
 * comes to by card type, and which members stand behind it. Each handler first settles the stores
 * through `storesAsked`, which refuses a store that the user may not see. The sums and the list
 * both take their members from `membersBehind` and narrow them by `isOfKind`, so they agree for
 * the same call.
 */
import { figures } from '../../../reports/figures';
import { service, type Ask } from '../../../server/service';
import { inOrder, type Listed, listed, isFound, memberWithNotices, pageOf } from '../../list/listing';
import { byCardType, membersBehind, monthsOf, storesAsked, sumOf } from '../behind';

const services = 'keloBrelService.service.vipCard';

/**
 * Takes bills whoever bought, as the members' part of the sales needs the whole as its base.
 */
function billsAsked({ db, during }: Ask, ids: Set<string>) {
  return db.bills.filter(({ storeId, soldAt }) => ids.has(storeId) && during(soldAt));
}

service(
  `${services}.QueryPosVipCardDataAnalysisService`,
  { form: 'invoke', keys: 'user_id depot_id type=4 beg_date end_date is_boss' },
  (ask) => {
    const ids = new Set(storesAsked(ask).map(({ id }) => id));
    // Counts members as of the end of the period, while `active` is their present state.
    const members = ask.db.members.filter(({ storeId, joinedOn }) => ids.has(storeId) && joinedOn <= ask.period.end);
    const valid = members.filter(({ active }) => active).length;
    return {
      total: members.length,
      total_valid: valid,
      total_invalid: members.length - valid,
      scale: figures(billsAsked(ask, ids)).memberShare,
      new_num: members.filter(({ joinedOn }) => ask.during(joinedOn)).length,
    };
  },
);

/** "1" asks for members who joined in the period, "2" for all others. */
const isOfKind = ({ during }: Ask, kind: string, joinedOn: string) =>
  !['1', '2'].includes(kind) || during(joinedOn) === (kind === '1');

service(
  `${services}.QueryPosVipCardTypeSaleZBService`,
  { form: 'invoke', keys: 'data_type beg_date end_date is_boss user_id depot_id vip_type?' },
  (ask) => {
    const { db, text } = ask;
    const stores = storesAsked(ask);
    // Each entry is a member with her value: an amount for figures of purchases, 1 for the others.
    // That is why the sum of a figure such as "5" equals its number of people.
    const behind = [...membersBehind(ask, text('data_type'), stores)].filter(([{ joinedOn }]) =>
      isOfKind(ask, text('vip_type'), joinedOn),
    );
    // The sales are those of the stores and period as a whole; `data_type` and `vip_type` don't
    // narrow them.
    const sold = figures(billsAsked(ask, new Set(stores.map(({ id }) => id))));
    // Only the month of a birthday matters here. A period from 2024-01-31 to 2024-03-01 gives
    // "01", "02" and "03", so a birthday on March 20 counts too.
    const months = monthsOf(ask.period);
    return {
      sum_data: sumOf(behind),
      sum_people_num: behind.length,
      vip_billsum_fsums: sold.memberAmount,
      billsum_fsums: sold.amount,
      vip_birthday_num: db.members.filter(
        ({ storeId, birthday }) => stores.some(({ id }) => id === storeId) && months.has(birthday.slice(5, 7)),
      ).length,
      cardTypeZB_list: byCardType(db, behind).map(({ id, name, value, share, people }) => ({
        viptype_id: id,
        viptype_name: name,
        card_num: value,
        people_num: people,
        card_zb: share,
      })),
    };
  },
);

/** A member's row that also names the clerk who looks after her, for the pages that open from the list. */
export const rowOf = (ask: Ask, member: Listed) => ({ ...memberWithNotices(ask, member), clerk_id: member.clerkId });

service(
  `${services}.QueryPosVipAnalysisService`,
  {
    form: 'invoke',
    keys: `pageindex pagesize user_id depot_id data_type beg_date end_date vip_type vip_query_search vip_type_id order_by
      order_type`,
  },
  (ask) => {
    const { db, text } = ask;
    // Only the members are needed here, so their values are dropped. An empty `vip_type_id` lets
    // each card type through.
    const members = [...membersBehind(ask, text('data_type'), storesAsked(ask)).keys()].filter(
      (member) =>
        (!text('vip_type_id') || member.cardTypeId === text('vip_type_id')) &&
        isOfKind(ask, text('vip_type'), member.joinedOn) &&
        isFound(ask, member),
    );
    return pageOf(ask, inOrder(ask, listed(db, members)), rowOf);
  },
);
