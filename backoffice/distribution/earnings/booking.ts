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

/** Who earns how much on a sale. */
export type Share = Pick<Commission, 'ownerId' | 'role' | 'kind' | 'rate'>;
type Earned = Share & Pick<Commission, 'base' | 'amount'>;

/** What the customer paid for the goods; below 0 on a return. */
export const valueOf = (bill: Bill): number => totals(bill).due;

/** To the cent, and the same for a return as for its sale. */
const percent = (base: number, rate: number): number =>
  (Math.sign(base) * Math.round((Math.round(Math.abs(base) * 100) * rate) / 100)) / 100 || 0;

/**
 * What each gets of a sale. A partner gets a part of what those earn whom she brought in. Of a return `before` tells what
 * the sale has come to so far: goods that come back one by one take away no more than they gave together.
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

/** Whose customer she is: the clerk's who looks after her, if that is a distributor too; otherwise who served her. */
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

/** A sale is made: whoever earns on it gets his commission. What comes back takes it from those who had it. */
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
