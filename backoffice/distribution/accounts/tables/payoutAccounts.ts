/*
 * Defines the table of payout accounts and fills it with examples. The first user in the users
 * table gets two and the second gets one, so the order of that table decides who owns them.
 */
import { tables } from '../../../server/database';

/** A bank account to which a distributor's commission is paid. */
export interface PayoutAccount {
  id: string;
  userId: string;
  bank: string;
  number: string;
  /** "0": a bank card. */
  kind: string;
}

declare module '../../../server/database' {
  interface Database {
    payoutAccounts: PayoutAccount[];
  }
}

tables({
  payoutAccounts: ({ users: [clerk, manager] }) => [
    { id: '8601', userId: clerk.id, bank: '中国工商银行', number: '6222021202004587316', kind: '0' },
    { id: '8602', userId: clerk.id, bank: '招商银行', number: '6214835710923408', kind: '0' },
    { id: '8603', userId: manager.id, bank: '中国建设银行', number: '6217001540012736945', kind: '0' },
  ],
});
