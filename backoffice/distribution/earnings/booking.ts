import { firstSale } from '../../cashier/bills/open';
import { totals } from '../../cashier/bills/split';
import type { Bill } from '../../cashier/tables/selling';
import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { day } from '../../server/days';
import { byId } from '../../server/lookup';
import { identityOf, isActive } from '../identity/identities';
import { rates } from './rates';
import type { Commission } from './tables/commissions';

/** A user's share in a sale: the role, the kind of commission and the rate. */
export type Share = Pick<Commission, 'ownerId' | 'role' | 'kind' | 'rate'>;
type Earned = Share & Pick<Commission, 'base' | 'amount'>;

/** What the customer paid for the goods; below 0 on a return. */
export const valueOf = (bill: Bill): number => totals(bill).due;

/** An amount rounded to the cent. A return is rounded like its sale. */
const percent = (base: number, rate: number): number =>
  (Math.sign(base) * Math.round((Math.round(Math.abs(base) * 100) * rate) / 100)) / 100 || 0;

/**
 * What each user earns on a sale. A partner earns a part of what the users whom she introduced earn. For a return, `before` holds
 * what was earned on the sale so far: goods that come back one by one take away as much in all as they had brought.
 */
export function sharedOut(shares: Share[], value: number, before: Earned[] = []): Earned[] {
  function earn(share: Share, base: number): Earned {
    const former = before.filter(({ role, kind }) => role === share.role && kind === share.kind);
    const sum = (name: 'base' | 'amount') => former.reduce((all, one) => all + one[name], 0);
    return { ...share, base, amount: round(percent(sum('base') + base, share.rate) - sum('amount')) };
  }
  const isOfSale = ({ role }: Share) => role !== 'FCP';
  const ofSale = shares.filter(isOfSale).map((share) => earn(share, value));
  const ofPartners = shares
    .filter((share) => !isOfSale(share))
    .map((share) => earn(share, ofSale.find(({ role, kind }) => role !== 'SMB' && kind === share.kind)?.amount ?? 0));
  return [...ofSale, ...ofPartners];
}

/**
 * The user who earns for bringing the customer: the clerk who looks after her, if that clerk is a distributor too; otherwise the
 * distributor who served her.
 */
function keeperOf(db: Database, { memberId, distributorId = '' }: Bill): Pick<Share, 'ownerId' | 'role'> {
  const ownerId = byId(db.members, memberId)?.clerkId ?? '';
  const role = (['FC', 'FD'] as const).find((one) => isActive(db, ownerId, one));
  return role ? { ownerId, role } : { ownerId: distributorId, role: 'FC' };
}

function sharesOf(db: Database, bill: Bill): Share[] {
  const { distributorId: server = '' } = bill;
  if (!isActive(db, server, 'FC')) return [];
  const shares: Share[] = [
    { ownerId: server, role: 'FC', kind: 'service', rate: rates.service },
    { ...keeperOf(db, bill), kind: 'flow', rate: rates.flow },
  ];
  const ownerId = identityOf(db, server, 'FC')!.introducerId;
  if (isActive(db, ownerId, 'FCP')) {
    for (const kind of ['service', 'flow'] as const) shares.push({ ownerId, role: 'FCP', kind, rate: rates.partner });
  }
  if (isActive(db, ownerId, 'SMB')) shares.push({ ownerId, role: 'SMB', kind: 'service', rate: rates.smb });
  return shares;
}

/** Books the commissions of a sale. A return takes the commissions of its sale back from the users who had earned them. */
export function bookCommissions(db: Database, bill: Bill): void {
  const first = firstSale(db, bill);
  const before = db.commissions.filter(
    ({ billId, ofCard }) => first !== bill && !ofCard && firstSale(db, byId(db.bills, billId)!) === first,
  );
  const sold = before.filter(({ billId }) => billId === first.id);
  const shares =
    first === bill ? sharesOf(db, bill) : sold.map(({ ownerId, role, kind, rate }) => ({ ownerId, role, kind, rate }));
  const dueOn = sold[0]?.dueOn ?? day(7);
  for (const earned of sharedOut(shares, valueOf(bill), before)) {
    db.commissions.push({ id: db.newId(), billId: bill.id, ofCard: false, dueOn, withdrawalId: '', ...earned });
  }
}
