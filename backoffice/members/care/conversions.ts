import { firstSale } from '../../cashier/bills/open';
import type { Bill } from '../../cashier/tables/selling';
import { kept } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import type { Ask } from '../../server/service';
import type { Invitation } from './tables/invitations';

/** A sale that followed from an invitation. */
export interface Conversion {
  invitation: Invitation;
  bill: Bill;
}

/** The sales to these members. The lines of each sale are the goods that the member has kept, including those from exchanges. */
function salesTo(db: Database, memberIds: Set<string>): Bill[] {
  const bills = kept(db.bills.filter(({ memberId }) => memberIds.has(memberId)));
  return [...groupBy(bills, (bill) => firstSale(db, bill).id)].map(([id, parts]) => ({
    ...byId(db.bills, id)!,
    lines: parts.flatMap(({ lines }) => lines),
  }));
}

/** The sales to invited members. Each sale counts for the last invitation before it. The latest sale comes first. */
export function conversions(db: Database, invitations = db.invitations): Conversion[] {
  const invited = new Set(invitations.map(({ memberId }) => memberId));
  const sales = groupBy(salesTo(db, invited), ({ memberId }) => memberId);
  return [...sales]
    .flatMap(([memberId, bills]) => {
      const own = db.invitations.filter((one) => one.memberId === memberId);
      return bills.flatMap((bill) => {
        const invitation = own.filter(({ createdAt }) => createdAt <= bill.soldAt).at(-1);
        return invitation ? { invitation, bill } : [];
      });
    })
    .sort((a, b) => b.bill.soldAt.localeCompare(a.bill.soldAt));
}

/** Tests whether an invitation was made in the stores of the call and, if the call names a clerk, by this clerk. */
export function askedInvitations(ask: Ask): (invitation: Invitation) => boolean {
  const stores = new Set(ask.stores().map(({ id }) => id));
  const clerkId = ask.text('clerkId');
  return (one) => stores.has(one.storeId) && (!clerkId || one.clerkId === clerkId);
}
