/*
 * Lets users see what they can withdraw in each role, withdraw it, and look up past withdrawals. A
 * withdrawal doesn't hold its amount: saving one writes its id into the commissions that it takes,
 * and the record and detail calls find them by that id and add them up again. Changing a
 * commission's `withdrawalId` therefore changes the amounts shown here.
 */
import { ownId } from '../../../engagement/gold';
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { identityOf, roleOf, stateOf as identityState } from '../../identity/identities';
import { roles } from '../../identity/tables/identities';
import { billRow, billsBehind, type EarnedBill } from '../bills';
import { commissionsOf, isCredited, stateOf, sumOf } from '../commissions';
import type { Withdrawal } from '../tables/commissions';

const services = 'MiraBrelService.drp.withdraw';

service(`${services}.QueryMyBalanceService`, { form: 'invoke', keys: 'user_id' }, (ask) => {
  const { db } = ask;
  const userId = ownId(ask, 'user_id');
  // Roles that the user doesn't have are left out; a frozen one stays, with its balance and state
  // 2.
  return roles
    .filter((role) => identityOf(db, userId, role))
    .map((role) => {
      const open = commissionsOf(db, userId, role).filter((one) => stateOf(db, one) === 'withdrawable');
      return {
        DRP_ROLE_CODE: role,
        BALANCE: sumOf(open),
        WITHDRAW_COUNT: billsBehind(db, open).length,
        ROLE_STATE: identityState(db, userId, role),
      };
    });
});

/** Withdraws the whole balance of a role, less what returns have taken away. */
service(
  `${services}.BtachSaveWithdrawService`,
  { form: 'invoke', keys: 'withdraw{ user_id user_contact drp_role_code trade_channel account_number }' },
  (ask) => {
    const { db, user } = ask;
    const sent = ask.json('withdraw');
    if (String(sent.user_id) !== user.id) throw new Refusal('没有权限');
    // `roleOf` reads the parameters of a call, but here the role is inside the JSON, so it gets a
    // reader that returns that value whatever name it asks for.
    const role = roleOf({ text: () => String(sent.drp_role_code) });
    // Comparing with `false` refuses both a frozen role and one that the user doesn't have, for
    // which the value is undefined.
    if (identityOf(db, user.id, role)?.isFrozen !== false) throw new Refusal('该身份已冻结或未开通，不能提现');
    const account = db.payoutAccounts.find(
      ({ userId, bank, number }) => userId === user.id && bank === sent.trade_channel && number === sent.account_number,
    );
    if (!account) throw new Refusal('银行卡不存在');
    const open = commissionsOf(db, user.id, role).filter((one) => stateOf(db, one) === 'withdrawable');
    // Returns count with amounts below 0: 3.00 earned and 1.37 taken back leave 1.63 to withdraw.
    // If the returns outweigh the rest, nothing is marked, and the debt lowers a later balance.
    if (sumOf(open) <= 0) throw new Refusal('当前没有可提现金额');

    const { bank, number: accountNumber } = account;
    const id = db.newId();
    db.withdrawals.push({ id, userId: user.id, role, bank, accountNumber, at: now(), creditedOn: day(5) });
    // Takes the negative commissions along, so that they are settled only once. `stateOf` needs
    // both the record pushed above and this id to stop counting a commission as withdrawable.
    for (const one of open) one.withdrawalId = id;
  },
);

const takenBy = ({ db }: Ask, { id }: Withdrawal) => db.commissions.filter(({ withdrawalId }) => withdrawalId === id);

service(`${services}.QueryWithdrawRecord`, { form: 'invoke', keys: 'pageindex pagesize role_code state user_id' }, (ask) => {
  const { db, text } = ask;
  const userId = ownId(ask, 'user_id');
  // An empty `role_code` matches each role, and `state` '2' matches both credited and pending
  // withdrawals.
  const found = db.withdrawals.filter(
    (one) =>
      one.userId === userId &&
      ['', one.role].includes(text('role_code')) &&
      ['2', isCredited(one) ? '1' : '0'].includes(text('state')),
  );
  // `filter` has made a new array, so reversing it puts the latest first without touching the
  // order of the table.
  return pageOf(ask, found.reverse(), (one) => ({
    WITHDRAW_ID: one.id,
    DRP_ROLE_CODE: one.role,
    WITHDRAW_FSUMS: sumOf(takenBy(ask, one)),
    TRADE_CHANNEL: one.bank,
    ACCOUNT_NUMBER: one.accountNumber,
    WITHDRAW_DATE: one.at,
    APPROVE_DATE: isCredited(one) ? one.creditedOn : '',
    STATE: isCredited(one) ? '1' : '0',
  }));
});

service(
  'MiraBrelService.drp.background.withdraw.QueryWithdrawSubService',
  { form: 'invoke', keys: 'withdraw_id', whose: { withdraw_id: 'withdrawals' } },
  (ask) => {
    const { db, user, text } = ask;
    const withdrawal = byId(db.withdrawals, text('withdraw_id'));
    if (withdrawal?.userId !== user.id) throw new Refusal('申请记录不存在');
    // Only commissions of this withdrawal are passed in, so a return that a later withdrawal took
    // isn't under its sale here.
    const lineOf = (bill: EarnedBill): object => {
      const { COMMISSION: WITHDRAW_FSUMS_SUB, ...row } = billRow(db, bill);
      return { ...row, WITHDRAW_FSUMS_SUB, SUB_WITHDRAW_LIST: bill.returns.map(lineOf) };
    };
    return billsBehind(db, takenBy(ask, withdrawal)).map(lineOf);
  },
);
