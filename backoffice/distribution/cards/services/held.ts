/*
 * Follows value cards from the user who bought them to the member who holds them. A buyer lists
 * the bought cards, searches for a member and binds a card through the ledger, which also records
 * it. The remaining services show what a user holds as a member: they go from the user to the
 * member tied by InsertUserVipBindService, and from there to cards and records.
 */
import type { ValueCard } from '../../../cashier/tables/valueCards';
import { ownId } from '../../../engagement/gold';
import { bindOwnMember, ownMember } from '../../../engagement/ownCards';
import type { Member } from '../../../members/tables/members';
import { round } from '../../../reports/figures';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Caller, serves } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { bindCard } from '../ledger';

const services = 'MiraBrelService.drp.precard';

/**
 * STATE is 1 once the card's member is found. Until then the name and card number stay empty.
 */
const cardRow = ({ db }: Ask, { id, name, balance, soldOn, validTo, memberId }: ValueCard) => {
  const member = byId(db.members, memberId);
  return {
    ICCARD_ID: id,
    ICCARD_NAME: name,
    ICCARD_AMOUNT: balance,
    BUY_DATE: soldOn,
    END_DATE: validTo,
    STATE: member ? 1 : 0,
    VIP_NAME: member?.name ?? '',
    CARD_ID: member?.cardNo ?? '',
  };
};

/** The cards that a user has bought to hand them on, the latest first. */
service(
  `${services}.PageQueryUserBuyCardService`,
  { form: 'invoke', keys: 'query_type=0 user_id state_type pageIndex pageSize' },
  (ask) => {
    const [buyer, state] = [ownId(ask, 'user_id'), ask.text('state_type')];
    // Each card matches -1 and its own state: a bound card is found by -1 or 1, an unbound one by
    // -1 or 0. Another state finds nothing.
    const found = ask.db.valueCards
      .filter(({ buyerId, memberId }) => buyerId === buyer && ['-1', memberId ? '1' : '0'].includes(state))
      .sort((a, b) => b.soldOn.localeCompare(a.soldOn));
    return pageOf(ask, found, (card) => cardRow(ask, card));
  },
);

service(`${services}.QueryVipInfoListService`, { form: 'invoke', keys: 'queryStr' }, (ask) => {
  // A blank search ends here with an empty list, before the members are looked through.
  if (!ask.text('queryStr').trim()) return [];
  // Matching the text isn't enough, the caller must also serve the member.
  return ask.db.members
    .filter((member) => ask.matches(member.name, member.mobile, member.cardNo) && serves(ask, member))
    .map(({ id, name, mobile, cardNo }) => ({ VIP_ID: id, VIP_NAME: name, VIP_MOBILE: mobile, CARD_ID: cardNo }));
});

function memberToBind(ask: Ask) {
  const member = byId(ask.db.members, ask.text('vip_id'));
  if (!member) throw new Refusal('没有找到该会员');
  return member;
}

function hasBought({ db, user }: Caller, cardId: string): boolean {
  const card = byId(db.valueCards, cardId);
  // An unknown card passes, so that the service itself can answer that it doesn't exist.
  return !card || card.buyerId === user.id;
}

/**
 * The const assertion keeps 'invoke' a literal type, which a plain object would widen to string.
 */
const bound = { form: 'invoke', keys: 'iccard_id vip_id', whose: { iccard_id: hasBought } } as const;
service(`${services}.BindVipICCardService`, bound, (ask) => {
  const card = byId(ask.db.valueCards, ask.text('iccard_id'));
  if (!card) throw new Refusal('储值卡不存在');
  // The member is looked up before bindCard runs, so an unknown member leaves the card as it was.
  // bindCard refuses a card that already has a member.
  bindCard(ask.db, card, memberToBind(ask).id);
});

service(`${services}.InsertUserVipBindService`, { form: 'invoke', keys: 'user_id vip_id' }, (ask) => {
  bindOwnMember(ask.db, ownId(ask, 'user_id'), memberToBind(ask));
});

/**
 * A user who isn't tied to a member holds no cards, so the paged list is simply empty.
 */
const cardsOf = ({ db }: Ask, owner: Member | undefined) =>
  owner ? db.valueCards.filter(({ memberId }) => memberId === owner.id) : [];

service(`${services}.QueryUserBindCardInfoService`, { form: 'invoke', keys: 'user_id' }, (ask) => {
  const member = ownMember(ask.db, ownId(ask, 'user_id'));
  // No member gives no answer at all, whereas a member without cards gets an amount and a number
  // of 0.
  if (!member) return undefined;
  const cards = cardsOf(ask, member);
  return { AMOUNT: round(cards.reduce((sum, { balance }) => sum + balance, 0)), NUM: cards.length };
});

service(`${services}.PageQueryUserBindCardService`, { form: 'invoke', keys: 'user_id pageIndex pageSize' }, (ask) =>
  pageOf(ask, cardsOf(ask, ownMember(ask.db, ownId(ask, 'user_id'))), (card) => cardRow(ask, card)),
);

service(`${services}.PageQueryVipICCardLogService`, { form: 'invoke', keys: 'user_id pageIndex pageSize' }, (ask) => {
  const member = ownMember(ask.db, ownId(ask, 'user_id'));
  // The ledger appends its records, so reversing puts the latest first. filter has made a copy, so
  // the table itself isn't reversed.
  const found = ask.db.cardRecords.filter(({ memberId }) => memberId === member?.id).reverse();
  // The sign moves into DATA_TYPE and the sum is shown without it: -50 becomes type -1 with 50, a
  // purchase. A positive amount is a refund if it names a bill, and otherwise the balance that
  // came with binding the card.
  return pageOf(ask, found, ({ cardId, amount, at, billId }) => ({
    ICCARD_ID: cardId,
    ICCARD_NAME: byId(ask.db.valueCards, cardId)!.name,
    DATA_TYPE: amount < 0 ? '-1' : '1',
    BILL_FSUMS: Math.abs(amount),
    CREATE_DATE: at,
    REMARK: amount < 0 ? '消费' : billId ? '退货返还' : '绑定储值卡',
  }));
});
