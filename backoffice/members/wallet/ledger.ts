import { round } from '../../reports/figures';
import type { Database } from '../../server/database';
import { now } from '../../server/days';
import { byId } from '../../server/lookup';
import { Refusal } from '../../server/service';
import type { WalletRecord } from './tables/ledger';

type WalletChange = Pick<WalletRecord, 'memberId' | 'storeId' | 'type' | 'amount' | 'billId' | 'userId'> &
  Partial<Pick<WalletRecord, 'remark' | 'topUp'>>;

/**
 * Changes the balance of a member's wallet. All changes go through here. A purchase has `type` "1" and an amount below 0, its
 * refund the same type and an amount above 0. When the wallet holds too little, the change is refused.
 */
export function changeWallet(db: Database, change: WalletChange): WalletRecord {
  // Read the records before the balance changes: the demo records are made on first use, from the balances.
  const records = db.walletRecords;
  const member = byId(db.members, change.memberId);
  if (!member) throw new Refusal('没有找到该会员');
  const balance = round(member.walletBalance + change.amount);
  if (balance < 0) throw new Refusal(`会员钱包余额不足，当前余额${member.walletBalance}元`);
  const record = { id: db.newId(), remark: '', ...change, amount: round(change.amount), balance, at: now() };
  member.walletBalance = balance;
  records.push(record);
  return record;
}
