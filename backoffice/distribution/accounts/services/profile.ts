/*
 * Serves a distributor's own record and the bank accounts for payouts. The record goes through
 * askedUser for reading and changing alike. Accounts are guarded twice: isOwnAccount checks the id
 * that a call names, and ownId settles the user for whom accounts are listed or saved.
 */
import { changeUser, sentFields } from '../../../clerks/accounts';
import { userInCharge } from '../../../clerks/charge';
import { recordRow } from '../../../clerks/rows';
import { ownId } from '../../../engagement/gold';
import { byId } from '../../../server/lookup';
import type { Caller } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import type { PayoutAccount } from '../tables/payoutAccounts';
import { inCapitals } from '../../../server/spelling';

const services = 'MiraBrelService.drp.user';

/**
 * The one place where user_id becomes a user, so that reading and changing a record follow the
 * same rule about who is in charge of whom.
 */
const askedUser = (ask: Ask) => userInCharge(ask, ask.text('user_id'));

service(`${services}.QueryDrpUserDetailService`, { form: 'invoke', keys: 'user_id' }, (ask) => [
  inCapitals(recordRow(ask.db, askedUser(ask))),
]);

const recordKeys = `user_mobile user_name user_birthday user_code user_sex shift_id user_ssq user_remark
  user_province user_city user_district user_img user_id`;

service(`${services}.UpdateDrpUserService`, { form: 'invoke', keys: recordKeys }, (ask) =>
  changeUser(ask.db, askedUser(ask), sentFields(ask)),
);

const accountRow = ({ id, bank, number, kind }: PayoutAccount) => ({
  ID: id,
  TRADE_CHANNEL: bank,
  ACCOUNT_NUMBER: number,
  TRADE_TYPE: kind,
});

service(`${services}.QueryDrpUserTradeInfosService`, { form: 'invoke', keys: 'user_id trade_type' }, (ask) => {
  // The owner is settled once before filtering, then accounts must match both the owner and the
  // kind asked for.
  const owner = ownId(ask, 'user_id');
  return ask.db.payoutAccounts.filter(({ userId, kind }) => userId === owner && kind === ask.text('trade_type')).map(accountRow);
});

/** Users may change only their own account, as it says where their money goes. */
function isOwnAccount({ db, user }: Caller, id: string): boolean {
  const account = byId(db.payoutAccounts, id);
  // An id without an account passes, so that askedAccount can refuse it with its own message.
  return !account || account.userId === user.id;
}
const whose = { id: isOwnAccount };

function askedAccount({ db, text }: Ask) {
  const account = byId(db.payoutAccounts, text('id'));
  if (!account) throw new Refusal('银行卡不存在');
  return account;
}

service(`${services}.QueryDrpUserTradeInfoItemService`, { form: 'invoke', keys: 'id', whose }, (ask) =>
  accountRow(askedAccount(ask)),
);

// Adds an account when id is empty and changes the named one otherwise.
service(
  `${services}.UpdateDrpUserTradeInfoService`,
  { form: 'invoke', keys: 'id trade_channel account_number trade_type user_id', whose },
  (ask) => {
    const { db, text } = ask;
    const userId = ownId(ask, 'user_id');
    // Trimmed before the checks, so that blanks alone count as empty and a stray space at either
    // end can't hide a twin.
    const [bank, number] = [text('trade_channel').trim(), text('account_number').trim()];
    if (!bank || !number) throw new Refusal('银行信息不能为空');
    const card = { userId, bank, number, kind: text('trade_type') };
    // The account being changed is left out, or saving it with its number unchanged would be
    // refused as its own twin. Another user may have the same number.
    const isTwin = db.payoutAccounts.some(
      (other) => other.id !== text('id') && other.userId === userId && other.number === number,
    );
    if (isTwin) throw new Refusal('该银行卡已添加');
    // Overwrites the fields in place and keeps the id, since card has none.
    if (text('id')) Object.assign(askedAccount(ask), card);
    else db.payoutAccounts.push({ id: db.newId(), ...card });
  },
);

service(`${services}.DeleteTradeInfoItemService`, { form: 'invoke', keys: 'id', whose }, (ask) => {
  const account = askedAccount(ask);
  // Puts a new array in the table's place, so a reference to the old array would still hold the
  // account.
  ask.db.payoutAccounts = ask.db.payoutAccounts.filter((other) => other !== account);
});
