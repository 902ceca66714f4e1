import type { Bill } from '../../cashier/tables/selling';
import { groupBills, kept } from '../../reports/figures';
import type { Database } from '../../server/database';
import type { Ask } from '../../server/service';
import type { Invitation } from './tables/invitations';

/** A sale that came of an invitation. */
export interface Conversion {
  invitation: Invitation;
  bill: Bill;
}

/** What a member buys after she was invited counts for the last invitation before it. The latest sale comes first. */
export function conversions(db: Database, invitations = db.invitations): Conversion[] {
  const invited = new Set(invitations.map(({ memberId }) => memberId));
  const sales = groupBills(kept(db.bills.filter(({ memberId }) => invited.has(memberId))), ({ memberId }) => memberId);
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
