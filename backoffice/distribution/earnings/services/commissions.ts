/*
 * Shows distributors their commissions: the totals of a role, the list of bills behind them, and
 * the pages of a single bill or sold card. Sums and states come from the commission records at
 * each call. The calls for a single bill or card get their records from `sharesOn`, which refuses
 * an id without commissions, so the lookups after it can rely on the bill or card being there.
 */
import { lineRow } from '../../../cashier/rows';
import { round } from '../../../reports/figures';
import { inCapitals } from '../../../server/spelling';
import { pageOf } from '../../../server/paging';
import { byId } from '../../../server/lookup';
import type { Caller } from '../../../server/rights';
import { type Ask, Refusal, service } from '../../../server/service';
import { roleOf } from '../../identity/identities';
import { type EarnedBill, billRow, billsBehind, returnTypeOf } from '../bills';
import { valueOf } from '../booking';
import { commissionsOf, earned, type State, stateOf, sumOf } from '../commissions';
import type { Commission } from '../tables/commissions';

const services = 'MiraBrelService.commission';

service(`${services}.QueryIdentityEarningService`, { form: 'invoke', keys: 'roleCode' }, (ask) => {
  const { expected, withdrawable, processing, credited } = earned(ask.db, ask.user.id, roleOf(ask));
  // TOTAL is all that was withdrawn, whether the bank has credited it or not. It is rounded again
  // because adding two rounded amounts can leave a binary fraction, as 0.1 + 0.2 does.
  return { FUTURE: expected, WITHDRAW: withdrawable, TOTAL: Math.round((processing + credited) * 100) / 100 };
});

/**
 * The states that each `opType` shows; '-1' joins the two states of withdrawn commissions. Any
 * other value finds no entry and leads to an empty page.
 */
const views: Record<string, State[]> = {
  '0': ['expected'],
  '1': ['withdrawable'],
  '-1': ['processing', 'credited'],
  '2': ['processing'],
  '3': ['credited'],
};
const codes: Record<State, string> = { expected: '0', withdrawable: '1', processing: '2', credited: '3' };

service(`${services}.PageQueryRetailMainService`, { form: 'invoke', keys: 'pageindex pagesize roleCode opType' }, (ask) => {
  const { db, user, text } = ask;
  // The filter runs before the grouping into bills. When a sale's commission was withdrawn and a
  // later return's was not, view '1' holds only the return, which then stands there as a row of
  // its own.
  const own = commissionsOf(db, user.id, roleOf(ask)).filter((one) => views[text('opType')]?.includes(stateOf(db, one)));
  // Calls itself for the returns, since an exchange among them can have returns too. The first
  // commission speaks for the whole bill: those of one user in one role on one bill share their
  // due day and are withdrawn together.
  const rowOf = (bill: EarnedBill): object => ({
    ...billRow(db, bill),
    WITHDRAW_STATE: codes[stateOf(db, bill.commissions[0]!)],
    salesReturn: bill.returns.map(rowOf),
  });
  return pageOf(ask, billsBehind(db, own), rowOf);
});

/** True when the caller has earned on the bill. It can be another store's, so the store doesn't matter. */
function hasEarnedOn({ db, user }: Caller, billId: string): boolean {
  const found = db.commissions.filter((one) => one.billId === billId);
  // A bill without commissions passes here, and `sharesOn` then refuses it as one that doesn't
  // exist.
  return !found.length || found.some(({ ownerId }) => ownerId === user.id);
}
const whose = { p0670_id: hasEarnedOn };

/** All commissions on a bill or a card. */
function sharesOn({ db, text }: Ask, ofCard: boolean): Commission[] {
  const found = db.commissions.filter((one) => one.billId === text('p0670_id') && one.ofCard === ofCard);
  if (!found.length) throw new Refusal('单据不存在');
  return found;
}

/** The head of the page, for bills and for cards. */
function headOf(ask: Ask, ofCard: boolean) {
  const { db, user } = ask;
  const role = roleOf(ask);
  // Can be empty when the caller earned on the bill in another role only; the sum is then 0 and
  // the date empty.
  const own = sharesOn(ask, ofCard).filter((one) => one.ownerId === user.id && one.role === role);
  const withdrawal = byId(db.withdrawals, own[0]?.withdrawalId ?? '');
  return { COMMISSION: sumOf(own), WITHDRAW_DATE: withdrawal?.at ?? '' };
}

const memberFields = ({ db }: Ask, memberId: string) => {
  const member = byId(db.members, memberId);
  return { VIP_NAME: member?.name ?? '', CARD_ID: member?.cardNo ?? '' };
};

service(`${services}.QueryRetailMainService`, { form: 'invoke', keys: 'p0670_id role_code', whose }, (ask) => {
  const { db } = ask;
  // This must come before the lookup of the bill: it refuses unknown ids, and the line below takes
  // the bill for granted.
  const head = headOf(ask, false);
  const { id, code, soldAt, storeId, memberId, cards } = byId(db.bills, ask.text('p0670_id'))!;
  return {
    ...head,
    ...memberFields(ask, memberId),
    BILL_CODE: code,
    BILL_SETDATE: soldAt,
    DEPARTMENT_NAME: byId(db.stores, storeId)!.name,
    BILL_FSUMS: valueOf(byId(db.bills, id)!),
    RETURN_TYPE: returnTypeOf(db, id),
    ICCARD_NAME: (cards ?? []).map((card) => byId(db.valueCards, card.id)!.name).join(),
  };
});

service(`${services}.QueryCardRetailMainService`, { form: 'invoke', keys: 'p0670_id role_code', whose }, (ask) => {
  const head = headOf(ask, true);
  const { id, name, price, soldOn, storeId, memberId } = byId(ask.db.valueCards, ask.text('p0670_id'))!;
  return {
    ...head,
    ...memberFields(ask, memberId),
    BILL_CODE: id,
    BILL_SETDATE: soldOn,
    DEPARTMENT_NAME: byId(ask.db.stores, storeId)!.name,
    BILL_FSUMS: price,
    RETURN_TYPE: '',
    ICCARD_NAME: name,
  };
});

/**
 * One row for each commission, those of the other users included, so each earner on the bill sees
 * how it was shared out.
 */
const shareRows = (ask: Ask, ofCard: boolean) => {
  const shares = sharesOn(ask, ofCard);
  return shares.map((one) => ({
    DRP_ROLE_CODE: one.role,
    COMMISSION_TYPE: one.kind === 'service' ? '0' : '1',
    COMMISSION: one.amount,
    TOTAL_SUM: one.base,
    COMMISSION_RATE: one.rate,
    NAME: byId(ask.db.users, one.ownerId)!.name,
    // The sum of the partner's service and flow commissions.
    FCP_COMM: one.role === 'FCP' ? sumOf(shares.filter(({ role }) => role === 'FCP')) : '',
  }));
};

service(`${services}.QueryRetailCommissionService`, { form: 'invoke', keys: 'p0670_id', whose }, (ask) => shareRows(ask, false));
service(`${services}.QueryCardRetailCommService`, { form: 'invoke', keys: 'p0670_id', whose }, (ask) => shareRows(ask, true));

service(`${services}.QueryRetailSubService`, { form: 'invoke', keys: 'p0670_id', whose }, (ask) => {
  const { db } = ask;
  const shares = sharesOn(ask, false);
  const rows = byId(db.bills, ask.text('p0670_id'))!.lines.map((line) => lineRow(db, line, ask.user));
  // The sum of the lines, not the bill's amount due: points may have lowered that.
  const value = round(rows.reduce((sum, { ssum }) => sum + ssum, 0));
  return rows.map((row) => {
    // Gives a line its part of a commission by its part of the lines' sum. If the lines add up to
    // 100 yuan, the customer paid 90 after points and the service commission is 4.50, a line of 30
    // yuan gets 4.50 * 30 / 100 = 1.35. When the lines add up to 0, as in an even exchange, each
    // part is 0 instead of a division by 0.
    const part = (which: (one: Commission) => boolean) => (value ? (sumOf(shares.filter(which)) * row.ssum) / value : 0);
    return {
      ...inCapitals(row),
      BILLSUB_SSUM: row.ssum,
      FC_COMMISSION: part(({ role, kind }) => role === 'FC' && kind === 'service'),
      FLOW_COMMISSION: part(({ role, kind }) => (role === 'FC' || role === 'FD') && kind === 'flow'),
      FCP_COMMISSION: part(({ role }) => role === 'FCP'),
      SMB_COMMISSION: part(({ role }) => role === 'SMB'),
    };
  });
});
