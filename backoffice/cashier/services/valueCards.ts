/*
 * Lets stored-value cards pay for a bill. The bill holds a list of card ids with amounts, while
 * the balance stays with the card. Adding and removing both rewrite this list and then call
 * `deduct`, which must come last because it works on the new list.
 */
import { byId } from '../../server/lookup';
import { isPassword } from '../../server/passwords';
import { Refusal, service, type Ask } from '../../server/service';
import { parameter } from '../../settings/services/parameters';
import { deduct, faultOfCard } from '../bills/deductions';
import { billToChange, openBill } from '../bills/open';
import type { ValueCard } from '../tables/valueCards';
import { keysOf } from '../whose';

const checkout = 'miraBillsCheckoutService';

const cardRow = ({ id, name, balance, rate }: ValueCard) => ({
  ICCARD_ID: id,
  ICCARD_NAME: name,
  ICCARD_AMOUNT: balance,
  ICCARD_RATE: rate,
});

/**
 * `name` is the key that holds the card's id, since the services call it either `iccard_id` or
 * `bill_iccard_id`.
 */
function known({ db, text }: Ask, name: string): ValueCard {
  const card = byId(db.valueCards, text(name));
  if (!card) throw new Refusal('当前储值卡号不存在');
  return card;
}

/**
 * Gives an empty string if the card has no member or the member has no mobile number, which `BCY0`
 * turns into a refusal.
 */
const mobileOf = ({ db }: Ask, { memberId }: ValueCard) => byId(db.members, memberId)?.mobile ?? '';

service('BBQ1', { form: 'invokeOld', ...keysOf('depot_id bill_id SEARCHSTR? start end SEARCHTMP') }, (ask) =>
  ask.page(ask.db.valueCards.filter(({ id }) => id === ask.text('SEARCHTMP')).map(cardRow)),
);

service('BCY0', { form: 'invokeOld', ...keysOf('iccard_id') }, (ask) => {
  const mobile = mobileOf(ask, known(ask, 'iccard_id'));
  if (!mobile) throw new Refusal('该储值卡没有绑定手机号');
  // The code is filed under the mobile number and not under the card. `CheckOutSaveICCardService`
  // looks it up in the same way.
  ask.db.smsCodes.set(mobile, '1234');
});

service(
  `${checkout}.CheckOutSaveICCardService`,
  {
    form: 'invokeV3Java',
    ...keysOf('v1{ depot_id bill_id bill_iccard_id iccard_amount bill_iccard_rate validateCode? }'),
  },
  (ask) => {
    const { db } = ask;
    const bill = billToChange(ask);
    const card = known(ask, 'bill_iccard_id');
    // The parameter decides what `validateCode` has to be: the card's password for '0', the SMS
    // code for '1'.
    const [check, code] = [parameter(db, '1117'), ask.text('validateCode')];
    if (check === '0' && !isPassword(code, card.passwordHash)) throw new Refusal('储值卡密码不正确');
    if (check === '1' && db.smsCodes.get(mobileOf(ask, card)) !== code) throw new Refusal('验证码不正确');
    // The card is tested before the list changes, so a refusal leaves the bill as it was.
    const fault = faultOfCard(db, bill, card);
    if (fault) throw new Refusal(fault);
    // A card that is on the bill already is taken out and put at the end, so it never appears
    // twice: adding A to A, B gives B, A. It starts with an amount of 0, before `deduct` runs.
    bill.cards = [...(bill.cards ?? []).filter(({ id }) => id !== card.id), { id: card.id, amount: 0 }];
    deduct(db, bill);
  },
);

service(
  `${checkout}.CheckOutDeleteICCardService`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id bill_iccard_id depot_id }') },
  (ask) => {
    const bill = billToChange(ask);
    // An id that is not on the bill removes nothing, and a bill without cards stays without a
    // list.
    bill.cards = bill.cards?.filter(({ id }) => id !== ask.text('bill_iccard_id'));
    deduct(ask.db, bill);
  },
);

// The rows follow the order of the cards on the bill. `ICCARD_AMOUNT` is the card's balance, not
// the amount it pays here.
service(
  `${checkout}.PageQueryICCardByBillIdService`,
  { form: 'invokeV3Java', ...keysOf('v1{ bill_id depot_id searchtmp? HasBindICCard? pageIndex pageSize }') },
  (ask) => (openBill(ask).cards ?? []).map(({ id }) => cardRow(byId(ask.db.valueCards, id)!)),
);
