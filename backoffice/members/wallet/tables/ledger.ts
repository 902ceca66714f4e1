import { tables, type Database } from '../../../server/database';
import { day } from '../../../server/days';
import { groupBills, round } from '../../../reports/figures';

/** One change of a member's wallet. The member's records add up to her `walletBalance`. Only `changeWallet` may add records. */
export interface WalletRecord {
  id: string;
  memberId: string;
  storeId: string;
  /** "0" a top-up, "1" a purchase or its refund. */
  type: '0' | '1';
  /** In yuan; below 0 the member has paid from the wallet. */
  amount: number;
  /** The balance after the change. */
  balance: number;
  at: string;
  /** The id of the sale; for a top-up, the id of its payment. */
  billId: string;
  /** The user who served the member. */
  userId: string;
  remark: string;
  /** Only for a top-up: what the member paid, what was given on top, how she paid, and the name of the scheme. */
  topUp?: { paid: number; bonus: number; payType: string; schemeName: string };
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest record comes first. */
    walletRecords: WalletRecord[];
  }
}

/** The past of the wallets: each member topped the wallet up when joining, and has paid a part of some purchases from it. */
function pastRecords(db: Database): WalletRecord[] {
  const holders = db.members.filter(({ walletBalance }) => walletBalance > 0);
  const records: WalletRecord[] = [];
  const sales = groupBills(
    db.bills.filter(({ state, soldAt }) => state === 'settled' && soldAt < day()),
    ({ memberId }) => memberId,
  );

  for (const { id: memberId, storeId, clerkId, joinedOn, walletBalance } of holders) {
    const spent = (sales.get(memberId) ?? []).slice(0, 3).reverse();
    // The wallet paid only a part of the bill.
    const shares = spent.map(({ payments }) => Math.min(200, payments[0]?.amount ?? 0));
    let balance = shares.reduce((sum, share) => sum + share, walletBalance);
    const add = (record: Omit<WalletRecord, 'id' | 'memberId' | 'storeId' | 'balance'>) =>
      records.push({ id: String(760001 + records.length), memberId, storeId, balance, ...record });

    const bonus = balance >= 1000 ? 100 : 0;
    add({
      type: '0',
      amount: balance,
      at: `${joinedOn} 09:30:00`,
      billId: `77${memberId}`,
      userId: clerkId,
      remark: '开卡充值',
      topUp: { paid: balance - bonus, bonus, payType: 'WXPAY', schemeName: '会员储值有礼' },
    });
    for (const [at, { id, soldAt, clerkShares }] of spent.entries()) {
      balance = round(balance - shares[at]!);
      add({ type: '1', amount: -shares[at]!, at: soldAt, billId: id, userId: clerkShares[0]?.clerkId ?? '', remark: '' });
    }
  }
  return records;
}

tables({ walletRecords: pastRecords });
