import { firstSale } from '../../cashier/bills/open';
import type { Bill } from '../../cashier/tables/selling';
import { kept } from '../../reports/figures';
import type { Database } from '../../server/database';
import { byId, groupBy } from '../../server/lookup';
import type { Ask } from '../../server/service';
import type { Invitation } from './tables/invitations';

/** A sale that came of an invitation. */
export interface Conversion {
  invitation: Invitation;
  bill: Bill;
}

/** The sales to these members, each with the goods that were kept of it or given in exchange. */
function salesTo(db: Database, memberIds: Set<string>): Bill[] {
  const bills = kept(db.bills.filter(({ memberId }) => memberIds.has(memberId)));
  return [...groupBy(bills, (bill) => firstSale(db, bill).id)].map(([id, parts]) => ({
    ...byId(db.bills, id)!,
    lines: parts.flatMap(({ lines }) => lines),
  }));
}

/** What a member buys after she was invited counts for the last invitation before it. The latest sale comes first. */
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

/** Whether an invitation is the call's business: made in its stores and, where it names one, by its clerk. */
export function askedInvitations(ask: Ask): (invitation: Invitation) => boolean {
  const stores = new Set(ask.stores().map(({ id }) => id));
  const clerkId = ask.text('clerkId');
  return (one) => stores.has(one.storeId) && (!clerkId || one.clerkId === clerkId);
}
